// What a user changes in a building, new or from a file, is changed in its next file, and nothing else is.
#include "aecmath/Precise.h"
#include "hostapi/IShapeGeometrySource.h"
#include "model/activities/ObjectChanges.h"
#include "model/activities/ShapesMover.h"
#include "model/core/Aspects.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/LinearShape.h"
#include "model/elements/RailingByObject.h"
#include "model/elements/Sandwich.h"
#include "model/openings/Hole.h"
#include "model/storage/ObjectSet.h"
#include "refhost/IfcText.h"
#include "refhost/SampleHouse.h"
#include "refhost/Validator.h"
#include "refhost/house/House.h"
#include "values/Value.h"

#include <gtest/gtest.h>

#include <random>

using namespace refhost;
using namespace refhost::test;

namespace {

// What a file says of each marked product, whatever the ids and GlobalIds in it; and how many openings, fillings and
// joints there are.
struct FileContent
{
    // A multiset, because several products in the file may bear the same mark.
    std::map<std::string, std::multiset<std::string>> products; // by mark
    std::map<std::string, int> relations;                       // by class

    // Works in two passes: the first gathers, from the relations, the mark and the definitions of
    // each object, the second joins them to the digest of the object itself. Two files with other
    // ids but the same content thus compare equal. Products without a mark are left out.
    explicit FileContent(const Project& project)
    {
        readLines(project);
        std::map<int, std::string> marks;
        std::map<int, std::multiset<std::string>> said;
        for (const auto& [id, entity] : m_lines) {
            const auto& [type, arguments] = entity;
            if (type.starts_with("IFCREL"))
                ++relations[type];
            if (type != "IFCRELDEFINESBYPROPERTIES" && type != "IFCRELDEFINESBYTYPE" &&
                type != "IFCRELASSOCIATESMATERIAL")
                continue;
            // References come in the order of the text, so the first and the last are not objects
            // and the loop below runs between them.
            const std::vector<int> ids = getReferences(arguments); // the history, the objects, what defines them
            const auto& definition = m_lines.at(ids.back());
            const bool isMark = definition.second.find("'Identity Data'") != std::string::npos;
            for (std::size_t i = 1; i + 1 < ids.size(); ++i) {
                // The set refers to its properties last, and the last of these is taken for the
                // mark. Its arguments are kept whole until the label is cut out of them below.
                if (isMark)
                    marks[ids[i]] = m_lines.at(getReferences(definition.second).back()).second;
                said[ids[i]].insert(describe(ids.back()));
            }
        }
        for (const auto& [id, mark] : marks) {
            std::string all = describe(id);
            // The definitions are sorted by their digests, so the order of the relations in the
            // file makes no difference.
            for (const std::string& definition : said[id])
                all += definition;
            // The key begins at the label, as in IFCLABEL('57') for mark 57, which is the form
            // that getId() reads. A mark without a label makes substr throw.
            products[mark.substr(mark.find("IFCLABEL"))].insert(all);
        }
        // The text of the whole file is needed only for the digests. It is dropped because the
        // content is kept from one edit to the next.
        m_lines.clear();
    }

private:
    void readLines(const Project& project)
    {
        std::istringstream file(exportText(project));
        for (std::string line; std::getline(file, line);) {
            // In #12=IFCWALL('a') the type begins at 4 and the arguments at 12, so the name is the
            // 12 - 1 - 4 = 7 characters between. Lines that do not begin with # are skipped before
            // these positions are used.
            const std::size_t type = line.find('=') + 1, begin = line.find('(') + 1;
            if (line[0] != '#')
                continue;
            auto& [name, arguments] = m_lines[std::stoi(line.substr(1))];
            name = line.substr(type, begin - 1 - type);
            arguments = line.substr(begin, line.rfind(')') - begin);
            // A GlobalId has 22 characters, so its quotes stand at 0 and 23. It has to go, since
            // it would make equal objects differ.
            if (arguments.size() > 23 && arguments[0] == '\'' && arguments[23] == '\'')
                arguments.erase(0, 24);        // the GlobalId
            // Cutting at the first closing bracket leaves the list of layers and drops the name
            // after it, which would change along with other elements.
            if (name == "IFCMATERIALLAYERSET") // numbered by their thickness, in the order of the elements
                arguments.erase(arguments.find(')'));
            // Comes last, since the steps before look for positions in the text as it was written.
            arguments = rounded(arguments);
        }
    }

    static std::vector<int> getReferences(const std::string& arguments)
    {
        std::vector<int> ids;
        // Only a # with a digit after it counts, so most signs inside a text are passed over.
        // Repeated references stay in the list, as the caller goes by position.
        for (std::size_t at = arguments.find('#'); at != std::string::npos; at = arguments.find('#', at + 1))
            if (std::isdigit(arguments[at + 1]))
                ids.push_back(std::stoi(arguments.substr(at + 1)));
        return ids;
    }

    // Numbers to a hundredth.
    static std::string rounded(const std::string& arguments)
    {
        std::string text;
        for (std::size_t i = 0; i < arguments.size();) {
            // A number is looked for only where an argument starts. The digits of #12 or of a text
            // in quotes follow another character and stay as they are. For example (0.,-150.004)
            // becomes (0,-15000).
            const bool isStart = i == 0 || arguments[i - 1] == '(' || arguments[i - 1] == ',';
            char* end = nullptr;
            const double number = isStart ? std::strtod(&arguments[i], &end) : 0;
            if (isStart && end != &arguments[i]) {
                text += std::to_string(std::llround(number * 100));
                i = end - arguments.data();
            } else {
                text += arguments[i++];
            }
        }
        return text;
    }

    // A digest of the entity with all that it names.
    std::string describe(int id)
    {
        // Many entities share placements, materials or units, so each is worked out once and then
        // looked up.
        const auto known = m_digests.find(id);
        if (known != m_digests.end())
            return known->second;
        // The arguments are hashed with each reference replaced by the digest of what it names, so
        // a change deep below shows in all that lead to it, while renumbering does not. This needs
        // references without cycles: a digest is stored only when it is finished.
        const auto& [type, arguments] = m_lines.at(id);
        std::string text = type + "(";
        // Of the history only the type goes into the digest; otherwise two exports of one model
        // could differ.
        if (type != "IFCOWNERHISTORY") // has the time
            for (std::size_t from = 0; from < arguments.size();) {
                const std::size_t at = arguments.find('#', from);
                text += arguments.substr(from, at - from);
                if (at == std::string::npos)
                    break;
                from = at + 1;
                if (std::isdigit(arguments[from])) {
                    // stoi tells how many digits it read, and the text goes on behind them.
                    std::size_t length = 0;
                    text += describe(std::stoi(arguments.substr(from), &length));
                    from += length;
                }
            }
        // The class name stays readable in front of the hash, so run() can tell by "<IFCMATERIAL"
        // whether a product had a material.
        return m_digests[id] = "<" + type + std::to_string(std::hash<std::string>()(text)) + ">";
    }

    // From the entity number to its class and its arguments; empty once the constructor is done.
    std::map<int, std::pair<std::string, std::string>> m_lines;
    std::map<int, std::string> m_digests;
};

// Changes one object of a project at a time, and says what else has changed in its file.
class RandomEdits
{
public:
    // Marks the objects with their ids before the first file is taken, so that each marked product
    // can be traced back to its object. The project is held by reference and must outlive this.
    RandomEdits(Project& project, unsigned seed) : m_project(project), m_random(seed)
    {
        const std::uint32_t red = project.styles().add(aec::Material{.name = L"Red", .color = 0xFFFF0000});
        m_material = project.styles().add(aec::Sandwich{
            ._layers = {{red, std::nullopt}}, .name = L"Red", .sandwichType = aec::Sandwich::c_oneLayerTypes});
        project.edit([&](aec::ITransaction& model) {
            for (const std::uint32_t id :
                 model.getAllIds() - CItemIdSet(model.getIdsByType(aec::ShapeTypes::AssemblyShape.code)))
                if (auto* marked = dynamic_cast<aec::drawing::IShapeForMarking*>(model.getForModify(id))) {
                    marked->setMark(std::to_wstring(id));
                    // Objects of building services are marked, and so watched for side effects,
                    // but are not drawn for an edit themselves.
                    if (!isMep(*model.get(id)))
                        m_ids.push_back(id);
                }
        });
        // Has to follow the marking, or the first comparison would find no products.
        m_before.emplace(project);
    }

    // Empty when all is as it should be.
    std::string run()
    {
        const std::uint32_t id = drawId();
        // Looked up before the edit and again after it: the edit may cut old ties and make new
        // ones, and both sides may change in the file.
        CItemIdSet related = findRelated({id});
        const std::string edit =
            Project::getClassName(*m_project.objects().get(id)) + " " + std::to_string(id) + ": " + change(id);
        related |= findRelated({id});
        const FileContent after(m_project);
        std::string found;
        // Three things are reported: a product that has gone, one that changed though it is not
        // related, and an edited one that did not change though it had to. The last is asked only
        // of moves and of materials where the file gave one before; a new size or level may leave
        // no trace. A refused edit ends in other words, so it is not asked either.
        for (const auto& [mark, said] : m_before->products)
            if (const auto now = after.products.find(mark); now == after.products.end())
                found += " lost " + nameOf(mark);
            else if (now->second != said && !related.has(getId(mark)))
                found += " other " + nameOf(mark);
            else if (now->second == said && getId(mark) == id &&
                     (edit.ends_with("moved") ||
                      (edit.ends_with("material") && said.begin()->find("<IFCMATERIAL") != std::string::npos)))
                found += " nothing to see";
        for (const char* type : {"IFCRELFILLSELEMENT", "IFCRELCONNECTSPORTS"})
            if (const int now = count(after, type), before = count(*m_before, type);
                now != before &&
                edit.find("moved") == std::string::npos) // a wall takes its switches out of their lines
                found += std::string(" ") + type + " " + std::to_string(before) + " -> " + std::to_string(now);
        // Edits pile up, so the next one is measured against this file and not against the first.
        m_before.emplace(after);
        return found.empty() ? "" : edit + ":" + found;
    }

    // Changes an object, sizes by a slip of the keyboard, and writes its old values back. Empty when the file is the
    // same again.
    std::string runAndUndo()
    {
        const std::uint32_t id = drawId();
        // Taken before the edit. Materials and levels have no undo of their own below, so they
        // come back only through these values.
        const auto before = m_project.objects().get(id)->getAttributes();
        const std::string edit =
            Project::getClassName(*m_project.objects().get(id)) + " " + std::to_string(id) + ": " + change(id, 0.1);
        // The attributes are not relied on for the position, so a move is taken back by its
        // opposite. A refused move ends in "refused" and is not taken back.
        if (edit.ends_with("moved"))
            m_project.move({id}, -c_move);
        m_project.change<aec::IModelObject>(id, [&](auto& changed) {
            // Each value is compared just before it is written, since setting one attribute may
            // already have brought back another.
            for (const auto& [code, value] : before)
                if (changed.getAttribute(code) != value)
                    changed.setAttributes({{code, value}});
        });
        // Always against the file from the constructor, as nothing here renews m_before. What one
        // undo leaves behind therefore shows in the later rounds too.
        return FileContent(m_project).products == m_before->products ? "" : edit;
    }

    // Makes two edits, in one step, in two, and with all joined anew at the end. Empty when the file is the same each
    // time. The model stays as it was.
    std::string runTwice()
    {
        const std::uint32_t ids[] = {drawId(), drawId()};
        // Both edits are drawn before either is made, with their new values fixed, so the three
        // ways below carry out the very same changes. The two ids may be equal.
        const Edit first = draw(ids[0]), second = draw(ids[1]);
        // The file is taken inside an operation that is then cancelled, so each way starts from
        // the same model. A refusal gives an empty result, which equals another only if that was
        // refused too.
        const auto perform = [&](auto change) {
            m_project.scene().startOperation();
            std::optional<FileContent> file;
            try {
                change();
                file.emplace(m_project);
            } catch (const Refused&) {
            }
            m_project.scene().cancelOperation();
            return file ? file->products : decltype(file->products)();
        };
        const auto inTwo = [&] {
            m_project.step(first.apply);
            m_project.step(second.apply);
        };
        const auto inOne = [&] {
            m_project.step([&](aec::ITransaction& model) {
                first.apply(model);
                second.apply(model);
            });
        };
        // Updates all objects once more after the two steps. If the steps had already settled
        // everything, the file does not change.
        const auto andAnew = [&] {
            inTwo();
            m_project.edit([&](aec::ITransaction& model) {
                aec::updateAfterChange(model.getAllIds(), *m_project.getServices().connectorsProvider, model);
            });
        };
        const auto expected = perform(inTwo);
        const std::string edits = Project::getClassName(*m_project.objects().get(ids[0])) + " " + first.what + ", " +
                                  Project::getClassName(*m_project.objects().get(ids[1])) + " " + second.what;
        return (perform(inOne) == expected ? "" : edits + ": not the same in one step ") +
               (perform(andAnew) == expected ? "" : edits + ": not settled");
    }

private:
    // Flat, so that no heights change; runAndUndo() applies its negative.
    static constexpr MbVector3D c_move{40, 25, 0};

    // Needs at least one id, as size() - 1 would wrap round for none.
    std::uint32_t drawId() { return m_ids[std::uniform_int_distribution<std::size_t>(0, m_ids.size() - 1)(m_random)]; }

    // What hangs on routes is tested with them.
    static bool isMep(const aec::IModelObject& object)
    {
        for (const aec::TypeCode type : {aec::ShapeTypes::MepRoute.code, aec::BaseTypes::FlowSegment.code,
                                         aec::BaseTypes::RouteBasedShape.code, aec::BaseTypes::Accessory.code})
            if (object.castTo(type))
                return true;
        // Members of a system count as well, except imported meshes, which are edited like other
        // objects.
        return dynamic_cast<const aec::IMepSystemMember*>(&object) &&
               !object.castTo(aec::ShapeTypes::IfcMeshShape.code);
    }
    static int count(const FileContent& file, const char* type)
    {
        const auto found = file.relations.find(type);
        // A class that does not occur has no entry, which means 0 and not an error.
        return found == file.relations.end() ? 0 : found->second;
    }
    static std::uint32_t getId(const std::string& mark) { return std::stoul(mark.substr(mark.find('\'') + 1)); }
    std::string nameOf(const std::string& mark) const
    {
        // The object may have been removed by the edit while its mark is still in the earlier
        // file.
        const aec::IModelObject* object = m_project.objects().get(getId(mark));
        return (object ? Project::getClassName(*object) : "object that is gone") + " " + std::to_string(getId(mark));
    }

    // What an object belongs to, carries, is joined with or cut by, and what hangs on that. Windows and doors of one
    // style may share a body in the file, which is drawn for any of them.
    CItemIdSet findRelated(CItemIdSet ids) const
    {
        const aec::IObjectProvider& objects = m_project.objects();
        // Two rounds, each from what the last one found: from a linear shape to one joined with
        // it, for instance, and then to what that one carries. More rounds would excuse more
        // changes and so weaken the check.
        for (int step = 0; step < 2; ++step) {
            CItemIdSet next = ids | objects.getCarriedIds(ids);
            for (const std::uint32_t id : ids) {
                const aec::IModelObject* object = objects.get(id);
                // After an edit the set may hold ids of objects that no longer exist.
                if (!object)
                    continue;
                next |= object->getOwnedIds();
                if (object->castTo(aec::ShapeTypes::Roof.code)) // cuts what stands below
                    next |= objects.getIdsByType(aec::ShapeTypes::Wall.code) |
                            objects.getIdsByType(aec::ShapeTypes::Column.code);
                if (const auto* linear = aec::shapeCast<aec::drawing::CLinearShape>(object))
                    next |= linear->getConnectedShapeIds();
            }
            std::set<std::uint32_t> styles;
            for (const aec::IModelObject* object : filterByTypes(objects, next, {aec::drawing::CHole::c_typeCode}))
                styles.insert(aec::shapeCast<aec::drawing::CHole>(object)->getStyleId());
            // The ties above lead from an object to others; owners and railings name their partner
            // only from their own side, so all objects are searched for them.
            for (const std::uint32_t id : objects.getAllIds()) {
                const aec::IModelObject* object = objects.get(id);
                const auto* hole = aec::shapeCast<aec::drawing::CHole>(object);
                const auto* railing = aec::shapeCast<aec::drawing::CRailingByObject>(object);
                if (object->getOwnedIds().intersects(ids) || (railing && ids.has(railing->getHostReference().hostId)) ||
                    (hole && hole->hasPlaceholder() && styles.contains(hole->getStyleId())))
                    next.insert(id);
            }
            ids = next;
        }
        return ids;
    }

    // Something that a user does, alone or with others in one step.
    struct Edit
    {
        // More than a message: run() and runAndUndo() go by whether it ends with "moved" or
        // "material", so these words must stay at the end.
        std::string what;
        std::function<void(aec::ITransaction&)> apply;
    };
    // An edit returns nothing, so a move that is turned down is reported by throwing this out of
    // the step. change() and runTwice() catch it.
    struct Refused
    {};

    // Keeps the id and not the object, and fetches it from the transaction at hand, so one edit
    // can be applied several times. The cast is unchecked: the caller must know that the object is
    // a Shape.
    template <class Shape, class Change>
    static Edit makeEdit(std::string what, std::uint32_t id, Change change)
    {
        return {std::move(what),
                [=](aec::ITransaction& model) { change(static_cast<Shape&>(*model.getForModify(id))); }};
    }

    // Chooses an edit without touching the model. A kind that does not suit the object gives
    // "nothing" instead of a new draw.
    Edit draw(std::uint32_t id, double factor = 0.95)
    {
        const auto pick = [&](const auto& from) {
            return from[std::uniform_int_distribution<std::size_t>(0, from.size() - 1)(m_random)];
        };
        const Edit nothing{"nothing", [](aec::ITransaction&) {}};
        const aec::IModelObject& object = *m_project.objects().get(id);
        switch (std::uniform_int_distribution(0, 3)(m_random)) {
        case 0: {
            std::vector<aec::CEnumAttribute> sizes;
            // Real values below 50 are left alone, and so are negative ones.
            for (const auto& [code, value] : object.getAttributes())
                if (value.getTypeId() == aec::eValueType::Real && value.asDouble() >= 50)
                    sizes.push_back(code);
            if (sizes.empty())
                return nothing;
            const aec::CEnumAttribute code = pick(sizes);
            // Fixed here and not when applied, so repeating the edit does not shrink the size
            // again: 3000 becomes 2850 with 0.95 and 300 with 0.1.
            const double size = object.getAttribute(code).asDouble() * factor;
            return makeEdit<aec::IModelObject>("attribute " + std::to_string(code.getCode()) + " = " +
                                                   std::to_string(size),
                                               id, [=](aec::IModelObject& changed) {
                                                   changed.setAttributes({{code, size}});
                                               });
        }
        case 1: {
            // An object that has the red material already is passed over, since the edit would
            // leave nothing to see and run() would report that.
            const auto* styled = dynamic_cast<const aec::IStyledObject*>(&object);
            if (!styled || !styled->getStyles().contains(aec::eStyleType::eSandwiches) ||
                object.castTo(aec::ShapeTypes::Rebar.code) || // has that of its style
                styled->getStyleId(aec::eStyleType::eSandwiches) == m_material)
                return nothing;
            return makeEdit<aec::IModelObject>("material", id, [material = m_material](aec::IModelObject& changed) {
                dynamic_cast<aec::IStyledObject&>(changed).setStyleId(aec::eStyleType::eSandwiches, material);
            });
        }
        case 2: {
            const auto levels = m_project.objects().getIdsByType(aec::ShapeTypes::Level.code).toVector();
            if (!aec::shapeCast<aec::CLevelBasedShape>(&object))
                return nothing;
            // May be the level that the object is on already; run() does not ask for a visible
            // change here.
            const std::uint32_t level = pick(levels);
            return makeEdit<aec::CLevelBasedShape>("level " + std::to_string(level), id,
                                                   [=](aec::CLevelBasedShape& changed) { changed.setLevelId(level); });
        }
        default:
            return {"moved", [=](aec::ITransaction& model) {
                        if (!moveObjects({id}, c_move, aec::CShapesMover(Validator()), model))
                            throw Refused();
                    }};
        }
    }

    std::string change(std::uint32_t id, double factor = 0.95)
    {
        const Edit edit = draw(id, factor);
        try {
            m_project.step(edit.apply);
            return edit.what;
        } catch (const Refused&) {
            return edit.what + ": refused";
        }
    }

    Project& m_project;
    std::mt19937 m_random;
    std::uint32_t m_material;
    std::vector<std::uint32_t> m_ids;
    // The file to compare with; optional because it can be taken only after the marking.
    std::optional<FileContent> m_before;
};

// On a house that was drawn, and on the same one from a file.
void repeat(int count, std::string (RandomEdits::*run)())
{
    Project drawn, imported;
    const House house = addShell(drawn);
    for (const auto add : {addOpenings, addFloors, addFrames, addFurniture})
        add(house);
    // The house is passed on before any edit, so both projects start from the same building.
    importText(imported, exportText(drawn));
    for (Project* edited : {&drawn, &imported}) {
        RandomEdits edits(*edited, 1);
        for (int i = 0; i < count; ++i)
            EXPECT_EQ((edits.*run)(), "");
    }
}

} // namespace

TEST(RandomEdits, ChangeNothingElse)
{
    repeat(4, &RandomEdits::run);
}

TEST(RandomEdits, CanBeUndone)
{
    repeat(6, &RandomEdits::runAndUndo);
}

TEST(RandomEdits, SettleOnce)
{
    repeat(4, &RandomEdits::runTwice);
}

// An object that a copy still names where it should name another copy is missed here.
TEST(Copies, AreWholeWithoutTheirOriginals)
{
    Project project;
    buildSampleHouse(project);
    const CItemIdSet originals = project.objects().getAllIds();
    project.edit([&](aec::ITransaction& model) {
        for (const std::uint32_t id : originals - model.getIdsByType(aec::ShapeTypes::AssemblyShape.code))
            if (auto* marked = dynamic_cast<aec::drawing::IShapeForMarking*>(model.getForModify(id)))
                marked->setMark(std::to_wstring(id));
    });
    const MbVector3D by(30000, 5000, 0);
    // What the copies should look like: the originals themselves, moved by the same vector. The
    // operation is cancelled after the file is taken, so the copying starts from the old place.
    project.scene().startOperation();
    EXPECT_TRUE(project.move(originals, by));
    const FileContent moved(project);
    project.scene().cancelOperation();
    EXPECT_EQ(project.copy(originals, by).getCopies().size(), originals.size());
    // With the originals gone, each mark in the file can only come from a copy, which must then
    // read like the moved original.
    project.remove(originals);
    const FileContent copied(project);
    EXPECT_EQ(copied.relations, moved.relations);
    for (const auto& [mark, said] : moved.products)
        EXPECT_TRUE(copied.products.contains(mark) && copied.products.at(mark) == said) << mark;
}
