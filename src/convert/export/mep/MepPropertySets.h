#pragma once

#include "convert/export/IfcPropertiesMaker.h"
#include "kernel/Cube.h"

#include <optional>

namespace aec {

class CAirAccessoryStyle;
class CAirComponentStyle;
class CAirEquipmentStyle;
class CMepEquipment2Style;
class CPipeAccessoryStyle;
class CPipeComponentStyle;
class CPlumbingFixtureStyle;
enum class eConnectorType : std::uint32_t;

namespace mep {
struct CodedProperty;
}

// The property sets of one style, made one after the other: what was added since the last set goes into the next.
class CMepPropertySets
{
public:
    using Texts = std::initializer_list<const wchar_t*>;

    // The box is that of the style's body in its own axes; empty for a style without one.
    CMepPropertySets(CProjectExportContext& context, const MbCube& body) : m_context(context), m_body(body) {}

    void addText(const std::wstring& name, const std::wstring& value); // one of a list that readers know
    void addFlag(const std::wstring& name, bool value) { getMaker().addBoolean(name, value); }
    void addLength(const std::wstring& name, double value) { getMaker().addPositiveLength(name, value); }
    // The text of a code, or the other one for a code without text. Nothing without a code or a text.
    void addCode(const std::wstring& name, std::optional<std::uint32_t> code, Texts texts,
                 const wchar_t* other = nullptr);
    void addCode(const mep::CodedProperty& property, std::optional<std::uint32_t> code);

    // An empty list leaves no trace.
    void addLengths(const std::wstring& name, const std::vector<double>& values);
    void addTexts(const std::wstring& name, const std::vector<std::wstring>& values);

    // Of the body; the third name is that of its height.
    void addNominalSizes(const std::wstring& heightName);
    void addBodySizes();

    void finishSet(const std::wstring& name); // no set without properties
    const std::vector<std::shared_ptr<IfcPropertySetDefinition>>& getSets() const { return m_sets; }

private:
    ifc::CIfcPropertiesMaker& getMaker();

    CProjectExportContext& m_context;
    MbCube m_body;
    std::optional<ifc::CIfcPropertiesMaker> m_maker;
    std::vector<std::shared_ptr<IfcPropertySetDefinition>> m_sets;
};

void exportParametrics(const CPipeAccessoryStyle& style, CMepPropertySets& sets);
void exportParametrics(const CPipeComponentStyle& style, CMepPropertySets& sets);
void exportParametrics(const CAirAccessoryStyle& style, CMepPropertySets& sets);
void exportParametrics(const CAirComponentStyle& style, CMepPropertySets& sets);
void exportParametrics(const CMepEquipment2Style& style, CMepPropertySets& sets);
void exportParametrics(const CAirEquipmentStyle& style, CMepPropertySets& sets);
void exportParametrics(const CPlumbingFixtureStyle& style, CMepPropertySets& sets);

// What the standard's sets of fittings call the joint of a pipe.
const wchar_t* getPipeEndText(eConnectorType type);

} // namespace aec
