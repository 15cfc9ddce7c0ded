// Writes the C++ classes of the IFC2X3 schema, and the tables that the reader and the writer run on.
//
// usage: ifc-classes SCHEMA FOLDER
//
// The schema's form is explained in its own file. A file that would not change is left alone, so that nothing that
// includes it is compiled again.

#include <algorithm>
#include <cctype>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <set>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

namespace {

using Strings = std::vector<std::string>;

// One attribute line of an entity, taken apart by readAttribute. The type stays in the schema's
// own words, and memberType turns it into C++.
struct Attribute
{
    std::string name;
    std::string type; // without the list part; "derived" or "inverse" are no types of the schema
    std::string list; // "", "[]", "[3]" or "{}"
    bool isOptional = false;
    std::string relation, relationAttribute; // of an inverse attribute
};

// Holds only the attributes that the entity itself lists. Those of its ancestors are gathered by
// fileAttributes. An empty parent marks a root.
struct Entity
{
    std::string name, parent;
    bool isAbstract = false;
    std::vector<Attribute> attributes{};
};

// The order of the lists matters: the position of entities, values and enumerations gives each
// class its number in the generated enum and tables.
struct Schema
{
    std::vector<std::pair<std::string, std::string>> values;
    std::vector<std::pair<std::string, Strings>> enumerations, selects;
    std::vector<Entity> entities;
    // Points into the entities, so that list must not grow or be copied apart from this map once
    // it is filled.
    std::map<std::string, const Entity*> entityOf;
};

std::string upper(std::string text)
{
    // The parameter is unsigned because std::toupper is undefined for negative characters.
    std::transform(text.begin(), text.end(), text.begin(), [](unsigned char c) { return char(std::toupper(c)); });
    return text;
}

Strings words(const std::string& text)
{
    std::istringstream in(text);
    Strings result;
    // Bars only separate options, so "A | B" gives two words, A and B.
    for (std::string word; in >> word;)
        if (word != "|")
            result.push_back(word);
    return result;
}

// For example, "Size? real[3]" gives the name Size, optional, with type real and list [3]. "Parts
// <- Rel.Whole" gives an inverse attribute with relation Rel and relationAttribute Whole. A line
// with too few words throws from at(), which main reports.
Attribute readAttribute(const std::string& line)
{
    const Strings parts = words(line);
    Attribute result{parts.at(0), parts.at(1), "", false, "", ""};
    if (result.name.back() == '?') {
        result.name.pop_back();
        result.isOptional = true;
    }
    if (result.type == "<-") {
        const std::size_t dot = parts.at(2).find('.');
        result.type = "inverse";
        result.relation = parts[2].substr(0, dot);
        result.relationAttribute = parts[2].substr(dot + 1);
    } else if (const std::size_t list = result.type.find_first_of("[{"); list != std::string::npos) {
        // The list part has to be copied before the type is cut off at the bracket.
        result.list = result.type.substr(list);
        result.type.resize(list);
    }
    return result;
}

// Reads line by line. A bracket in the first column opens a section, a blank there continues the
// item above, and anything else starts a new item.
Schema readSchema(const char* path)
{
    std::ifstream in(path);
    if (!in)
        throw std::runtime_error(std::string("cannot open ") + path);
    Schema schema;
    std::string section;
    // The word list of the latest enumeration or select, to which indented lines are added.
    // Another item in the same list may move it, so it is set anew after each one.
    Strings* items = nullptr;
    for (std::string line; std::getline(in, line);) {
        // Cuts off a comment. Without a '#' the search gives the largest size, so the minimum
        // keeps the whole line.
        line.resize(std::min(line.size(), line.find('#')));
        const Strings parts = words(line);
        // This also guarantees that line[0] exists below.
        if (parts.empty())
            continue;
        if (line[0] == '[') {
            section = parts[0];
        } else if (line[0] == ' ') {
            if (section == "[entities]")
                schema.entities.back().attributes.push_back(readAttribute(line));
            else
                items->insert(items->end(), parts.begin(), parts.end());
        } else if (section == "[values]") {
            schema.values.emplace_back(parts.at(0), parts.at(2));
        } else if (section == "[entities]") {
            // A leading "abstract" shifts the name by one word. The parent stands two words after
            // the name, and an entity without one gets an empty parent.
            const std::size_t name = parts[0] == "abstract" ? 1 : 0;
            schema.entities.push_back({parts.at(name), parts.size() > name + 2 ? parts[name + 2] : "", name == 1});
        } else {
            auto& list = section == "[selects]" ? schema.selects : schema.enumerations;
            list.emplace_back(parts[0], Strings(parts.begin() + 2, parts.end()));
            items = &list.back().second;
        }
    }
    // Only now, since adding entities may move the earlier ones and leave the pointers dangling.
    for (const Entity& entity : schema.entities)
        schema.entityOf[entity.name] = &entity;
    return schema;
}

// The C++ type of a value in an attribute or a list.
std::string valueType(const std::string& type)
{
    static const std::map<std::string, std::string> simple = {
        {"real", "double"},       {"number", "IfcPPCount"},        {"integer", "std::int64_t"},
        {"boolean", "bool"},      {"logical", "IfcPPLogicalEnum"}, {"text", "IfcPPText"},
        {"binary", "IfcPPBinary"}};
    const auto found = simple.find(type);
    return found == simple.end() ? type : found->second;
}

// Picks the C++ type of a member. For example, real becomes IfcPPOptional<double>, real[3] becomes
// IfcPPTuple<double, 3>, and a list of entities becomes a vector of shared pointers. Whether the
// schema marks the attribute as optional plays no part here.
std::string memberType(const Schema& schema, const Attribute& attribute)
{
    if (attribute.type == "inverse")
        return "IfcPPInverse<" + attribute.relation + ">";
    const bool isSelect = std::any_of(schema.selects.begin(), schema.selects.end(),
                                      [&](const auto& select) { return select.first == attribute.type; });
    std::string type = valueType(attribute.type);
    // Entities and selects go without IfcPPOptional, and so do the elements of a list.
    if (schema.entityOf.count(type))
        type = "std::shared_ptr<" + type + ">";
    else if (attribute.list.empty() && !isSelect)
        type = "IfcPPOptional<" + type + ">";
    if (attribute.list == "[]" || attribute.list == "{}")
        return "std::vector<" + type + ">";
    if (!attribute.list.empty())
        return "IfcPPTuple<" + type + ", " + attribute.list.substr(1, attribute.list.size() - 2) + ">";
    return type;
}

class Output
{
public:
    explicit Output(std::filesystem::path folder) : m_folder(std::move(folder)) {}

    void write(const std::string& name, const std::string& text) const
    {
        const std::filesystem::path path = m_folder / name;
        // Binary on both sides, so that the comparison sees the very bytes that would be written
        // and line ends aren't translated.
        std::ifstream old(path, std::ios::binary);
        if (old && std::string(std::istreambuf_iterator<char>(old), {}) == text)
            return;
        // Closed before the same path is opened for writing, which some systems refuse while a
        // reader is open.
        old.close();
        std::ofstream out(path, std::ios::binary);
        out << text;
        // Flushed here because the destructor would swallow a write error.
        if (!out.flush())
            throw std::runtime_error("cannot write " + path.string());
    }

private:
    std::filesystem::path m_folder;
};

// The enum numbers entities first, then values, then enumerations, starting at 1 after IFCNONE.
// allClasses has to list them in the same order, because the tables are indexed by these numbers.
// Selects get a declaration but no number.
void writeForward(const Schema& schema, const Output& output)
{
    std::ostringstream out;
    out << "#pragma once\n\n#include <cstdint>\n\nenum IfcPPEntityEnum : std::uint16_t {\n    IFCNONE,\n";
    for (const Entity& entity : schema.entities)
        out << "    " << upper(entity.name) << ",\n";
    for (const auto& [name, base] : schema.values)
        out << "    " << upper(name) << ",\n";
    for (const auto& [name, items] : schema.enumerations)
        out << "    " << upper(name) << ",\n";
    out << "};\n\n";
    for (const Entity& entity : schema.entities)
        out << "class " << entity.name << ";\n";
    for (const auto& [name, base] : schema.values)
        out << "struct " << name << ";\n";
    for (const auto& [name, items] : schema.enumerations)
        out << "class " << name << ";\n";
    for (const auto& [name, options] : schema.selects)
        out << "class " << name << ";\n";
    output.write("Forward.h", out.str());
}

// Writes a value type after the one it is based on, since a C++ base must be complete. If A is
// based on B and B on real, B comes first with the base IfcPPReal, then A with the base B.
void writeValue(const Schema& schema, const std::string& name, std::set<std::string>& done, std::ostream& out)
{
    const auto found = std::find_if(schema.values.begin(), schema.values.end(),
                                    [&](const auto& value) { return value.first == name; });
    // Ends the recursion at names that aren't values of the schema, such as IfcPPReal, and writes
    // a type only once however many others are based on it.
    if (found == schema.values.end() || !done.insert(name).second)
        return;
    static const std::map<std::string, std::string> bases = {
        {"real", "IfcPPReal"},       {"number", "IfcPPCount"},       {"integer", "IfcPPInteger"},
        {"boolean", "IfcPPBoolean"}, {"logical", "IfcPPLogical"},    {"text", "IfcPPText"},
        {"real[2]", "IfcPPReals"},   {"integer[4]", "IfcPPIntegers"}};
    const auto simple = bases.find(found->second);
    const std::string base = simple == bases.end() ? found->second : simple->second;
    writeValue(schema, base, done, out);
    out << "struct " << name << " : " << base << "\n{\n    using " << base << "::" << base
        << ";\n    static constexpr IfcPPEntityEnum s_class = " << upper(name) << ";\n};\n";
}

// What a select allows, with the selects in it resolved.
void flatten(const Schema& schema, const Strings& options, Strings& entities, Strings& values)
{
    // Results are appended, so the caller passes empty lists. What is neither a select nor an
    // entity counts as a value, enumerations included. An option reached by two ways appears
    // twice.
    for (const std::string& option : options) {
        const auto select = std::find_if(schema.selects.begin(), schema.selects.end(),
                                         [&](const auto& other) { return other.first == option; });
        if (select != schema.selects.end())
            flatten(schema, select->second, entities, values);
        else
            (schema.entityOf.count(option) ? entities : values).push_back(option);
    }
}

std::string joined(const Strings& parts)
{
    std::string result;
    for (const std::string& part : parts)
        result += (result.empty() ? "" : ", ") + part;
    return result;
}

// Values and enumerations come before the selects. The enumerators keep the schema's order, so an
// enumerator's number is also its index in the table of texts from writeSharedTables.
void writeTypes(const Schema& schema, const Output& output)
{
    std::ostringstream out;
    out << "#pragma once\n\n#include \"ifc2x3/Forward.h\"\n#include \"ifc2x3/IfcPPAttributes.h\"\n\n";
    std::set<std::string> done;
    for (const auto& [name, base] : schema.values)
        writeValue(schema, name, done, out);
    for (const auto& [name, items] : schema.enumerations) {
        // A copy, because only the C++ name gets the underscore. The table of texts still says
        // NULL.
        Strings names = items;
        for (std::string& item : names)
            if (item == "NULL") // a macro
                item += "_";
        out << "class " << name << " : public IfcPPEnumeration<" << name
            << ">\n{\npublic:\n    enum Value : unsigned char { " << joined(names) << " };\n    constexpr " << name
            << "(Value value = Value(0)) : m_enum(value) {}\n"
            << "    constexpr operator Value() const { return m_enum; }\n    Value m_enum;\n"
            << "    static constexpr IfcPPEntityEnum s_class = " << upper(name)
            << ";\n    static const IfcPPItems s_items;\n};\n";
    }
    for (const auto& [name, options] : schema.selects) {
        Strings entities, values;
        flatten(schema, options, entities, values);
        Strings all = entities;
        all.insert(all.end(), values.begin(), values.end());
        // The first constructor takes a shared pointer to any option, entity or value. The second
        // takes a value directly and is left out when the select allows only entities.
        out << "class " << name
            << " : public IfcPPSelect\n{\npublic:\n    using IfcPPSelect::IfcPPSelect;\n    template <IfcPPOneOf<"
            << joined(all) << "> T>\n    " << name
            << "(const std::shared_ptr<T>& object) : IfcPPSelect(object)\n    {\n    }\n";
        if (!values.empty())
            out << "    template <IfcPPOneOf<" << joined(values) << "> T>\n    " << name
                << "(const T& value) : IfcPPSelect(value)\n    {\n    }\n";
        out << "    static const IfcPPClassSet s_accepted;\n};\n";
    }
    output.write("Types.h", out.str());
}

// Each entity gets its own header, which includes that of its parent. The public constructor
// passes the class's own number, and the protected one lets a derived class hand its number up the
// chain. The destructor is only declared here, and writeSources defines it.
void writeEntities(const Schema& schema, const Output& output)
{
    for (const Entity& entity : schema.entities) {
        const std::string parent = entity.parent.empty() ? "IfcPPEntity" : entity.parent;
        std::ostringstream out;
        out << "#pragma once\n\n#include \"ifc2x3/" << (entity.parent.empty() ? "Types" : parent) << ".h\"\n\nclass "
            << entity.name << " : public " << parent
            << "\n{\npublic:\n    static constexpr IfcPPEntityEnum s_class = " << upper(entity.name) << ";\n    "
            << entity.name << "() : " << entity.name << "(s_class) {}\n    ~" << entity.name << "() override;\n\n";
        for (const Attribute& attribute : entity.attributes)
            if (attribute.type != "derived")
                out << "    " << memberType(schema, attribute) << " m_" << attribute.name << ";\n";
        out << "\nprotected:\n    explicit " << entity.name << "(IfcPPEntityEnum exactClass) : " << parent
            << "(exactClass) {}\n};\n";
        output.write(entity.name + ".h", out.str());
    }
}

// All attributes in the order of a file. One that the class derives stands in its old place, with the type "derived".
std::vector<Attribute> fileAttributes(const Schema& schema, const Entity& entity)
{
    std::vector<Attribute> result;
    if (!entity.parent.empty())
        result = fileAttributes(schema, *schema.entityOf.at(entity.parent));
    for (const Attribute& attribute : entity.attributes) {
        // The name must already be in the list. If the parent has A and B and the child derives A
        // and adds C, the result is A as derived, B, C, so later attributes keep their positions.
        // Inverse attributes don't appear in a file and are skipped.
        if (attribute.type == "derived")
            std::find_if(result.begin(), result.end(), [&](const Attribute& other) {
                return other.name == attribute.name;
            })->type = "derived";
        else if (attribute.type != "inverse")
            result.push_back(attribute);
    }
    return result;
}

// Static data of one class: the array, and how the table refers to it.
void writeArray(std::ostream& out, std::ostream& use, const std::string& type, const std::string& name,
                const Strings& items)
{
    // C++ has no arrays of length zero, so an empty one isn't written and the table entry gets {}
    // in its place.
    if (!items.empty()) {
        out << "static const " << type << ' ' << name << "[] = {\n";
        for (const std::string& item : items)
            out << "    " << item << ",\n";
        out << "};\n";
    }
    use << (items.empty() ? ", {}" : ", " + name);
}

// Writes the record of one class: its attributes in file order, the offsets of its inverse
// members, and the inverse members of other classes that its attributes correspond to. The order
// of these parts is that of the initializer at the end.
void writeEntityTable(const Schema& schema, const Entity& entity, std::ostream& out)
{
    const std::vector<Attribute> attributes = fileAttributes(schema, entity);
    Strings attributeItems, inverseItems, relationItems;
    for (const Attribute& attribute : attributes) {
        const std::string member = entity.name + "::m_" + attribute.name;
        attributeItems.push_back(
            "{\"" + attribute.name + "\", " +
            (attribute.type == "derived"
                 ? "nullptr, 0"
                 : "&memberType<decltype(" + member + ")>, offsetof(" + entity.name + ", m_" + attribute.name + ")") +
            (attribute.isOptional ? ", true" : ", false") + (attribute.list == "{}" ? ", true}" : ", false}"));
    }
    // The class and its ancestors. An inverse attribute that names a parent as its relation also
    // applies to the classes derived from it.
    std::set<std::string> family;
    for (const Entity* at = &entity; at; at = at->parent.empty() ? nullptr : schema.entityOf.at(at->parent)) {
        family.insert(at->name);
        for (const Attribute& attribute : at->attributes)
            if (attribute.type == "inverse")
                inverseItems.push_back("offsetof(" + entity.name + ", m_" + attribute.name + ")");
    }
    // If T has the inverse M on relation R and attribute A, and this class descends from R with A
    // as its second file attribute, the entry is {1, T, offsetof(T, m_M)}, with T in capitals as
    // the enum name.
    for (const Entity& target : schema.entities)
        for (const Attribute& inverse : target.attributes)
            for (std::size_t i = 0; i < attributes.size(); ++i)
                if (family.count(inverse.relation) && attributes[i].name == inverse.relationAttribute)
                    relationItems.push_back("{" + std::to_string(i) + ", " + upper(target.name) + ", offsetof(" +
                                            target.name + ", m_" + inverse.name + ")}");
    std::ostringstream use;
    writeArray(out, use, "Attribute", "attributes" + entity.name, attributeItems);
    writeArray(out, use, "std::uint16_t", "inverses" + entity.name, inverseItems);
    writeArray(out, use, "Relation", "relations" + entity.name, relationItems);
    // A constant at namespace scope is local to its source file unless declared extern first, and
    // Tables.cpp refers to this one.
    out << "extern const EntityClass class" << entity.name << ";\nconst EntityClass class" << entity.name
        << " = {sizeof(" << entity.name << "), construct<" << entity.name << ">" << use.str() << "};\n";
}

// The names of all classes by number, without the 0, and their parents' names.
std::vector<std::pair<std::string, std::string>> allClasses(const Schema& schema)
{
    // The entry at index i has the class number i + 1. A value counts as a child only if its base
    // starts with "Ifc". One based on a simple type such as real has no parent.
    std::vector<std::pair<std::string, std::string>> result;
    for (const Entity& entity : schema.entities)
        result.emplace_back(entity.name, entity.parent);
    for (const auto& [name, base] : schema.values)
        result.emplace_back(name, base.rfind("Ifc", 0) == 0 ? base : "");
    for (const auto& [name, items] : schema.enumerations)
        result.emplace_back(name, "");
    return result;
}

void writeSharedTables(const Schema& schema, std::ostream& out)
{
    const auto classes = allClasses(schema);
    // Classes without a parent are collected under the empty name, where the walk starts.
    std::map<std::string, Strings> children;
    for (const auto& [name, parent] : classes)
        children[parent].push_back(name);

    // The walk down the tree.
    std::map<std::string, std::pair<int, int>> families;
    int next = 0;
    // Numbers the tree depth first, so a class and its descendants take consecutive numbers. With
    // A above B and C, followed by D, the numbers are A 1, B 2, C 3, D 4, and A gets {1, 3}: C
    // lies within it, D doesn't. The lambda receives itself as an argument because it can't name
    // itself. Looking up a leaf adds an empty entry, which leaves references into a std::map
    // valid.
    const auto walk = [&](const auto& self, const std::string& name) -> void {
        const int first = next++;
        for (const std::string& child : children[name])
            self(self, child);
        families[name] = {first, next - first};
    };
    walk(walk, "");

    // The first entry stands for IFCNONE. Its size of 0 makes it an empty family.
    out << "const Family families[] = {{0, 0}";
    for (const auto& [name, parent] : classes)
        out << ", {" << families[name].first << ", " << families[name].second << '}';
    out << "};\nconst char* const upperNames[] = {\"\"";
    for (const auto& [name, parent] : classes)
        out << ",\n    \"" << upper(name) << '"';
    out << "};\nconst int classCount = " << classes.size() + 1 << ", entityClassCount = " << schema.entities.size()
        << ";\n";
    for (const Entity& entity : schema.entities)
        out << "extern const EntityClass class" << entity.name << ";\n";
    out << "const EntityClass* const entityClasses[] = {nullptr";
    for (const Entity& entity : schema.entities)
        out << ",\n    &class" << entity.name;
    out << "};\n";

    // For an abstract class this names the nearest ancestor that isn't abstract, or IFCNONE if
    // there is none. Other classes name themselves.
    out << "const IfcPPEntityEnum instantiableClasses[] = {IFCNONE";
    for (const Entity& entity : schema.entities) {
        const Entity* base = &entity;
        while (base && base->isAbstract)
            base = base->parent.empty() ? nullptr : schema.entityOf.at(base->parent);
        out << ", " << (base ? upper(base->name) : "IFCNONE");
    }
    out << "};\n";

    std::set<std::string> selectable;
    // Collected separately, since these definitions belong after the end of namespace step, while
    // the value table inside it needs the finished set of selectable names.
    std::ostringstream sets;
    for (const auto& [name, options] : schema.selects) {
        Strings accepted, values;
        flatten(schema, options, accepted, values);
        selectable.insert(values.begin(), values.end());
        accepted.insert(accepted.end(), values.begin(), values.end());
        // One bit for each class number, so 15 words have room for numbers up to 959. A higher one
        // that would be set throws from at() and stops the run.
        std::vector<std::uint64_t> words(15);
        for (std::size_t i = 0; i < classes.size(); ++i)
            for (const std::string& option : accepted) {
                const auto [first, size] = families[option];
                const int own = families[classes[i].first].first;
                // A class is accepted if it is an option or descends from one. The class at index
                // 99 has number 100 and sets bit 36 of word 1.
                if (own >= first && own < first + size)
                    words.at((i + 1) / 64) |= std::uint64_t(1) << (i + 1) % 64;
            }
        sets << "const IfcPPClassSet " << name << "::s_accepted = {{";
        for (const std::uint64_t word : words)
            sets << word << "u, ";
        sets << "}};\n";
    }
    out << "const ValueClass* const valueClasses[] = {";
    // This table starts after the entities, so its index is the class number less the number of
    // entities less 1. Values that no select allows get a null pointer.
    for (std::size_t i = schema.entities.size(); i < classes.size(); ++i)
        out << (selectable.count(classes[i].first) ? "&valueClass<" + classes[i].first + ">" : "nullptr") << ",\n    ";
    // Closes the namespace that writeSources opened.
    out << "};\n\n} // namespace step\n\n" << sets.str();

    out << "const char* IfcPPObject::className() const\n{\n    static const char* const names[] = {\"\"";
    for (const auto& [name, parent] : classes)
        out << ",\n        \"" << name << '"';
    out << "};\n    return names[m_entity_enum];\n}\n";
    for (const auto& [name, items] : schema.enumerations) {
        out << "static const char* const items" << name << "[] = {";
        for (const std::string& item : items)
            out << '"' << item << "\", ";
        out << "};\nconst IfcPPItems " << name << "::s_items = {items" << name << ", " << items.size() << "};\n";
    }
}

// Classes1.cpp to Classes4.cpp, so that they compile side by side, and Tables.cpp.
void writeSources(const Schema& schema, const Output& output)
{
    std::ostringstream all;
    all << "#pragma once\n\n";
    for (const Entity& entity : schema.entities)
        all << "#include \"ifc2x3/" << entity.name << ".h\"\n";
    output.write("Entities.h", all.str());

    constexpr int parts = 4;
    for (int part = 0; part < parts; ++part) {
        std::ostringstream out, tables;
        out << "#include \"ifc2x3/Entities.h\"\n#include \"ifc2x3/step/MemberType.h\"\n\n#include <cstddef>\n\n"
               "// The classes have one base each, so members stand at the same place in all objects.\n"
               "#pragma GCC diagnostic ignored \"-Winvalid-offsetof\"\n\n";
        const std::size_t size = schema.entities.size();
        // Each part ends where the next begins, so no entity is left out or written twice. Ten
        // entities would be split at 2, 5 and 7.
        for (std::size_t i = size * part / parts; i < size * (part + 1) / parts; ++i) {
            // The destructors go straight into the file, outside namespace step. The tables wait
            // in their own stream until that namespace is opened.
            out << schema.entities[i].name << "::~" << schema.entities[i].name << "() = default;\n";
            writeEntityTable(schema, schema.entities[i], tables);
        }
        out << "\nnamespace step {\n\n" << tables.str() << "\n} // namespace step\n";
        output.write("Classes" + std::to_string(part + 1) + ".cpp", out.str());
    }
    std::ostringstream out;
    out << "#include \"ifc2x3/Types.h\"\n#include \"ifc2x3/step/MemberType.h\"\n\nnamespace step {\n\n";
    writeSharedTables(schema, out);
    output.write("Tables.cpp", out.str());
}

} // namespace

int main(int argc, char** argv)
{
    // Errors thrown below end up as one message and exit code 1. The schema is read before the
    // folder is created, so an unreadable schema changes nothing on disk. Files written before a
    // later error stay.
    try {
        if (argc != 3)
            throw std::runtime_error("usage: ifc-classes SCHEMA FOLDER");
        const Schema schema = readSchema(argv[1]);
        std::filesystem::create_directories(argv[2]);
        const Output output(argv[2]);
        writeForward(schema, output);
        writeTypes(schema, output);
        writeEntities(schema, output);
        writeSources(schema, output);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "ifc-classes: " << error.what() << '\n';
        return 1;
    }
}
