/*
 * Reads STEP texts into a model, writes models out as text and compares the two. Read runs the
 * steps of the reader in their order, gathers the messages and keeps the model; write gives back
 * the instances in their plain form, so that a whole model can be compared as one string. Broken
 * input must be reported and cost no more than the broken part, in content as in time. The last
 * tests look at the links inside a model: inverse attributes and rings of references.
 */
#include "base/Text.h"
#include "ifc2x3/IfcBuildingElementProxy.h"
#include "ifc2x3/IfcCartesianPoint.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcPPModel.h"
#include "ifc2x3/IfcPPReaderSTEP.h"
#include "ifc2x3/IfcPPWriterSTEP.h"
#include "ifc2x3/IfcPropertySingleValue.h"
#include "ifc2x3/IfcRelDefinesByProperties.h"
#include "ifc2x3/IfcWall.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <fstream>
#include <random>
#include <sstream>

namespace {

const std::string header = "ISO-10303-21;\nHEADER;\nFILE_DESCRIPTION((''),'2;1');\n"
                           "FILE_NAME('k\\X2\\00E4\\X0\\se.ifc','',(''),(''),'','','');\n"
                           "FILE_SCHEMA(('IFC2X3'));\nENDSEC;\n";

// A model with the instances given, and what the reader had to say about them.
struct Read
{
    // A type of its own, so that a whole file isn't mistaken for a list of instances, which the
    // other constructor wraps in a header and a data section.
    struct File
    {
        std::string content;
    };

    explicit Read(const std::string& instances, const std::string& before = header)
        : Read(File{before + "DATA;\n" + instances + "\nENDSEC;\nEND-ISO-10303-21;\n"})
    {}

    // The order matters: comments go first, so that nothing inside them is read as an instance,
    // and inverse attributes come last, since they need the instances in place. The file is taken
    // by value because removing comments changes it.
    explicit Read(File file)
    {
        std::string& content = file.content;
        IfcPPReaderSTEP reader;
        // The callback has no captures, so the object travels as the pointer given before it. A
        // message ends with a line break, which lets a test count them.
        reader.setMessageCallBack(this, [](void* self, std::shared_ptr<IfcPPMessage> message) {
            static_cast<Read*>(self)->messages += common::toUtf8(message->m_text) + "\n";
        });
        reader.removeComments(content);
        reader.readStreamHeader(content, model);
        reader.readStreamData(content, model);
        model.resolveInverseAttributes();
    }

    template <class T = IfcPPEntity>
    std::shared_ptr<T> at(int id) const
    {
        // Null also when the instance is of another class, so asking for a class checks it too.
        return std::dynamic_pointer_cast<T>(model.findEntity(id));
    }

    IfcPPModel model;
    std::string messages;
};

// The instances of the written file, without header and frame.
std::string write(const IfcPPModel& model)
{
    std::ostringstream out;
    IfcPPWriterSTEP().writeModelToStream(out, model);
    const std::string text = out.str();
    // Six is the length of the word with its line break. The end is searched from there on,
    // because the header has an ENDSEC; of its own.
    const std::size_t begin = text.find("DATA;\n") + 6;
    return text.substr(begin, text.find("ENDSEC;", begin) - begin);
}

} // namespace

// The #7 in the first note must not become a wall, and the quote in the second must not open a
// text that swallows the rest. References lead to instances that come later, so they can't be
// resolved while reading from front to back.
TEST(StepReader, ReadsAnyFormOfTheText)
{
    const Read read("/* a note; #7=IFCWALL() */ #4294967 = IFCLOCALPLACEMENT\n ( #2\r\n, /*'*/ #3 ) "
                    ";#3=IFCAXIS2PLACEMENT3D(#1,$,$);"
                    "#2=IfcLocalPlacement($,#3);\n#1=IFCCARTESIANPOINT((+1.E-3,\n-2.5e+2,12));");
    EXPECT_EQ(read.messages, "");
    const auto placement = read.at<IfcLocalPlacement>(4294967);
    ASSERT_TRUE(placement);
    EXPECT_EQ(placement->m_PlacementRelTo, read.at(2));
    const auto point = read.at<IfcCartesianPoint>(1);
    ASSERT_EQ(point->m_Coordinates.size(), 3u);
    EXPECT_EQ(point->m_Coordinates[0], 0.001);
    EXPECT_EQ(point->m_Coordinates[1], -250.0);
    EXPECT_EQ(point->m_Coordinates[2], 12.0);
    EXPECT_EQ(read.model.getFileName(), L"käse.ifc");
    EXPECT_EQ(read.model.getIfcSchemaVersion(), IfcPPSchemaVersion::IFC2X3);
}

// Whatever form a file has, the plain one must be written. Two kinds of instance are left out: one
// written as its parts, so that the polyline referring to it ends up empty, and one with a class
// of the user.
TEST(StepReader, UnderstandsRareButValidFiles)
{
    const struct
    {
        const char* what;
        std::string file;    // behind the header
        // The numbers show what plain means: the long 0.1000000000000000055 and so on is the same
        // double as 0.1, 1.E-400 is too small for a double and becomes 0, and -0. keeps its sign.
        const char* written; // the same in the plainest form
    } cases[] = {
        {"two data sections that refer to each other",
         "DATA('a',('IFC2X3'));\n#1=IFCLOCALPLACEMENT(#2,$);\nENDSEC;\nDATA('b;ENDSEC;',('IFC2X3'));\n"
         "#2=IFCLOCALPLACEMENT($,$);\nENDSEC;\nEND-ISO-10303-21;",
         "#1=IFCLOCALPLACEMENT(#2,$);\n#2=IFCLOCALPLACEMENT($,$);\n"},
        {"other sections before and after the data",
         "ANCHOR;\n<a>=#2;\nENDSEC;\nDATA;\n#2=IFCDIRECTION((1.,0.));\nENDSEC;\nSIGNATURE;\nabc=\nENDSEC;\n",
         "#2=IFCDIRECTION((1.,0.));\n"},
        {"small letters everywhere",
         "data;\n#1=ifcslab('a',$,$,$,$,$,$,$,.floor.);\n#2=ifcpropertysinglevalue('a',$,ifcboolean(.t.),$);\n"
         "endsec;\nend-iso-10303-21;",
         "#1=IFCSLAB('a',$,$,$,$,$,$,$,.FLOOR.);\n#2=IFCPROPERTYSINGLEVALUE('a',$,IFCBOOLEAN(.T.),$);\n"},
        {"CRLF, tabs, blanks between all tokens, no line end at the end",
         "DATA ;\r\n#1\t=\r\nIFCPOLYLINE ( ( #2 ,\r\n#2 ) ) ;\r\n#2 = IFCCARTESIANPOINT ( ( 1. , 2. ) ) ;\r\nENDSEC ;"
         "\r\nEND-ISO-10303-21;",
         "#1=IFCPOLYLINE((#2,#2));\n#2=IFCCARTESIANPOINT((1.,2.));\n"},
        {"comments between all tokens",
         "/*'*/DATA/*;*/;/**/#1/*=*/=/***/IFCPOLYLINE/*(*/(/* it's */(/*#*/#2/*,*/)/*\n*/)/*/;*/;/*#3=*/"
         "#2=IFCCARTESIANPOINT((1./*,*/,2.));ENDSEC;/* open",
         "#1=IFCPOLYLINE((#2));\n#2=IFCCARTESIANPOINT((1.,2.));\n"},
        {"print control directives between tokens",
         "DATA;\\N\\#1=IFCPOLYLINE(\\N\\(#2,\\F\\#2));\n#2=IFCCARTESIANPOINT((1.,2.));ENDSEC;",
         "#1=IFCPOLYLINE((#2,#2));\n#2=IFCCARTESIANPOINT((1.,2.));\n"},
        {"numbers of all forms",
         "DATA;#1=IFCCARTESIANPOINT((1.E2,-1.e-2,+3.E+01));#2=IFCCARTESIANPOINT((-0.,00012.50,1E3));"
         "#3=IFCCARTESIANPOINT((0.1000000000000000055511151231257827,123456789012345678901234567890.,1.E-400));ENDSEC;",
         "#1=IFCCARTESIANPOINT((100.,-0.01,30.));\n#2=IFCCARTESIANPOINT((-0.,12.5,1000.));\n"
         "#3=IFCCARTESIANPOINT((0.1,1.2345678901234568E+29,0.));\n"},
        {"empty lists, and values with parentheses in them",
         "DATA;#1=IFCPOLYLINE(());#2=IFCPOLYLINE(( ));#3=IFCPROPERTYLISTVALUE('a',$,(),$);"
         "#4=IFCTABLEROW((IFCLABEL('(,)'),IFCREAL(1.)),.F.);ENDSEC;",
         "#1=IFCPOLYLINE(());\n#2=IFCPOLYLINE(());\n#3=IFCPROPERTYLISTVALUE('a',$,(),$);\n"
         "#4=IFCTABLEROW((IFCLABEL('(,)'),IFCREAL(1.)),.F.);\n"},
        {"an instance written as its parts",
         "DATA;#1=(IFCCARTESIANPOINT((1.,2.))IFCGEOMETRICREPRESENTATIONITEM()IFCPOINT()IFCREPRESENTATIONITEM());"
         "#2=IFCPOLYLINE((#1));ENDSEC;",
         "#2=IFCPOLYLINE(());\n"},
        {"entities of the user", "DATA;#1=!SOMETHING('a;',#2);#2=IFCCARTESIANPOINT((1.,2.));ENDSEC;",
         "#2=IFCCARTESIANPOINT((1.,2.));\n"},
        {"huge numbers of instances, leading zeros",
         "DATA;#18446744073709551600=IFCPOLYLINE((#007));#7=IFCCARTESIANPOINT((1.,2.));ENDSEC;",
         "#1=IFCCARTESIANPOINT((1.,2.));\n#2=IFCPOLYLINE((#1));\n"},
    };
    for (const auto& c : cases) {
        const Read read(Read::File{header + c.file});
        EXPECT_EQ(write(read.model), c.written) << c.what << "\n" << read.messages;
    }
}

TEST(StepReader, DecodesTexts)
{
    const struct
    {
        // Goes into the file as it stands, between two quotes, so a quote in it is doubled here
        // too, save where the case is about one that isn't.
        const char* encoded;
        const wchar_t* text;
    } cases[] = {
        {"", L""},
        {"it''s /* no comment */ #1=", L"it's /* no comment */ #1="},
        {"C:\\\\temp", L"C:\\temp"},
        {"C:\\temp\\new", L"C:\\temp\\new"}, // written against the standard, but clear
        {"K\\X\\E4se", L"Käse"},
        {"K\\S\\dse", L"Käse"},
        {"\\PE\\\\S\\B\\S\\U\\S\\]\\S\\P", L"Тена"},
        {"\\X2\\0421044204350043\\X0\\!", L"Сте\u0043!"},
        {"\\X2\\D834DD1E\\X0\\ \\X4\\0001D11E\\X0\\", L"\U0001D11E \U0001D11E"},
        {"K\xC3\xA4se", L"Käse"}, // UTF-8
        {"K\xE4se", L"Käse"},     // Latin-1
        {"long\n line", L"long line"},
        {"long\r\n line", L"long line"},
        {"\\X2\\042104\r\n42\\X\n0\\ \xC3\n\xA4", L"Ст ä"},
        {"\\S\\' 5, \\S\\'5 \\S\\''5", L"§ 5, §5 §5"}, // only some double this quote
        {"\\S\\'", L"§"},
        {"\\S\\''", L"§"},
        {"C:\\\\S\\\\", L"C:\\S\\"},
        {"l'atelier d'\\X2\\00E9\\X0\\t\\X2\\00E9\\X0\\", L"l'atelier d'été"}, // apostrophes must be doubled
        {"\\S\\\\ber", L"Über"},
        {"\\X2\\00C4\\X0\\\\X2\\00D6\\X0\\\\X\\DC", L"ÄÖÜ"},
        {"\\X4\\0001F3E0000000E4\\X0\\", L"\U0001F3E0ä"},
        {"first\\N\\second", L"first\nsecond"},
        {"''''", L"''"},
        {"\\\\X2\\\\00E4", L"\\X2\\00E4"},
        {"\\X2\\00", L"00"},
        {"1\\X2\\FEFF968E00\\X0\\\\X2\\FEFF5C4B00\\X0\\", L"1\u968E\u5C4B"},
        {"K\xEF\xBB\xBF\xC3\xA4se", L"Käse"}, // a byte order mark where two texts were joined
    };
    for (const auto& c : cases) {
        const Read read("#1=IFCBUILDINGELEMENTPROXY('',$,'" + std::string(c.encoded) + "',$,$,$,$,$,$);");
        EXPECT_EQ(textOf(read.at<IfcRoot>(1)->m_Name), c.text) << c.encoded;
    }
}

// The broken instance stands between two good ones. It must be reported and its neighbours must
// come through, also when it lacks its semicolon, its quote or its parentheses and the reader has
// to find the next beginning by itself.
TEST(StepReader, BrokenPartsCostNoMoreThanThemselves)
{
    const std::string good = "#8=IFCCARTESIANPOINT((1.,2.));";
    const struct
    {
        const char* text;
        const char* message;
    } cases[] = {
        {"#1=IFCNOTHING($,'a;b');", "line 10: #1 IFCNOTHING: the schema has no such class"},
        {"#1=IFCWALL('a',#99,$,$,$,$,$,$);", "line 10: #1 IfcWall.OwnerHistory: #99 is missing"},
        {"#1=IFCWALL('a',#8,$,$,$,$,$,$);", "IfcWall.OwnerHistory: #8 is IfcCartesianPoint, which does not fit"},
        {"#1=IFCWALL('a',$,5.,$,$,$,$,$);", "#1 IfcWall.Name: expected a text, found 5."},
        {"#1=IFCWALL('a');", "#1 IfcWall: has 1 values, the schema 8"},
        {"#1=IFCWALL('a',$,$,$,$,$,$,$,$);", "#1 IfcWall: has more values than the schema"},
        {"#1=IFCWALL('a,$,$,$,$,$,$,$);", "#1 IfcWall.GlobalId: a text without its closing quote"},
        {"#1=IFCWALL('a',$,$,$,$,$,$,$)", "a semicolon is missing before this instance"},
        {"#1=IFCWALL('a',$,$,$", "a semicolon is missing before this instance"},
        {"#1=IFCWALL;", "#1 IfcWall: expected an opening parenthesis"},
        {"IFCWALL('a');", "expected an instance, found IFCWALL('a');"},
        {"#1=IFCPOLYLINE((#8,$,#8 #8,7));", "#1 IfcPolyline.Points: expected a reference, found $"},
        {"#1=IFCPOLYLINE(((((((#8));", "#1 IfcPolyline.Points"},
        {"#1=IFCPROPERTYSINGLEVALUE('a',$,IFCBOOLEAN(7),$);", "NominalValue: expected .T. or .F., found 7"},
        {"#1=IFCPROPERTYSINGLEVALUE('a',$,#8,$);", "NominalValue: IfcCartesianPoint does not fit"},
        {"#1=IFCPROPERTYSINGLEVALUE('a',$,IFCWALL('a'),$);", "NominalValue: expected a value with its type"},
        {"#1=IFCSLAB('a',$,$,$,$,$,$,$,.CELLAR.);",
         "PredefinedType: expected an item of the enumeration, found .CELLAR."},
        {"#1=IFCCARTESIANPOINT((1.,2.,3.,4.));", "Coordinates: more numbers than the schema allows"},
        {"#8=IFCCARTESIANPOINT((3.,4.));", "#8 IFCCARTESIANPOINT: another instance before it has the same number"},
    };
    for (const auto& c : cases) {
        // The broken one stands second, so that what follows it on the next line must survive too.
        const Read read("\n" + good + "\n" + c.text + "\n#9=IFCDIRECTION((0.,1.));");
        EXPECT_NE(read.messages.find(c.message), std::string::npos) << c.text << "\n" << read.messages;
        ASSERT_TRUE(read.at<IfcCartesianPoint>(8)) << c.text;
        // For the case that gives #8 twice this shows that the first one counts: the second has 4
        // here.
        EXPECT_EQ(read.at<IfcCartesianPoint>(8)->m_Coordinates[1], 2.0);
        EXPECT_TRUE(read.at(9)) << c.text;
        // Whatever is left of the broken instance must still be fit for writing; an exception
        // would fail the test.
        write(read.model);
    }
    EXPECT_TRUE(Read("").model.getMapIfcEntities().empty());
    // A number that can't be read empties the whole list. Leaving out just that one would give (1,
    // 3), a valid point in another place.
    EXPECT_TRUE(Read("#1=IFCCARTESIANPOINT((1.,-nan(ind),3.));").at<IfcCartesianPoint>(1)->m_Coordinates.empty());
    EXPECT_TRUE(Read("#1=IFCCARTESIANPOINT((1.,-1.#IND,3.));").at<IfcCartesianPoint>(1)->m_Coordinates.empty());
}

// Sets lose repeated entities, and the first mention keeps its place: (#3,#1,#3,#2,#3) becomes
// (#3,#1,#2). A polyline has a list, where coming back to a point has a meaning, so #2 stays
// twice. Repeats are not reported.
TEST(StepReader, TakesEntitiesOnceThatASetRepeats)
{
    const Read read("#1=IFCPOLYLINE((#2,#3,#2));\n#2=IFCCARTESIANPOINT((0.));\n#3=IFCCARTESIANPOINT((1.));\n"
                    "#4=IFCGEOMETRICSET((#3,#1,#3,#2,#3));\n#5=IFCPRESENTATIONLAYERASSIGNMENT('a',$,(#1,#1),$);\n"
                    "#6=IFCGEOMETRICSET((#3));\n");
    EXPECT_EQ(read.messages, "");
    // #6 names #3 again after #4 did, so what has been seen counts for one set and not for the
    // file.
    EXPECT_EQ(write(read.model),
              "#1=IFCPOLYLINE((#2,#3,#2));\n#2=IFCCARTESIANPOINT((0.));\n#3=IFCCARTESIANPOINT((1.));\n"
              "#4=IFCGEOMETRICSET((#3,#1,#2));\n#5=IFCPRESENTATIONLAYERASSIGNMENT('a',$,(#1),$);\n"
              "#6=IFCGEOMETRICSET((#3));\n");
}

TEST(StepReader, AFileCutShortKeepsWhatCameBefore)
{
    // The paths are relative, so the test has to run in the directory that holds tests.
    for (const char* name : {"tests/fuzz/ifc/values.ifc", "tests/fuzz/ifc/relations.ifc"}) {
        std::ifstream file(name);
        const std::string text(std::istreambuf_iterator<char>(file), {});
        ASSERT_FALSE(text.empty()) << name;
        std::size_t before = 0;
        // Cuts the text at each length from nothing to the whole and reads it anew each time, so
        // the cost grows with the square of the size and the files should be small.
        for (std::size_t size = 0; size <= text.size(); ++size) {
            IfcPPModel model;
            IfcPPReaderSTEP().readStreamData(text.substr(0, size), model);
            // The last one may have lost the end of its name.
            ASSERT_GE(model.getMapIfcEntities().size() + 1, before) << name << " cut at " << size;
            // Keeps the highest count so far, not the last one, so that the allowance of one can't
            // add up from cut to cut. A name cut to IFCDOOR, say, is a class, and with the next
            // letter of IFCDOORSTYLE it is none any more.
            before = std::max(before, model.getMapIfcEntities().size());
        }
        // A reader that finds nothing at all would pass the loop, but not this.
        EXPECT_GT(before, 8u);
    }
}

// No clock is read; a cost that grows with the square of the size shows in the time the test
// takes. The first text has about 2.4 million characters, and searching on to its end for each of
// the 100000 lists would look at some 120 thousand million.
TEST(StepReader, AFileFullOfErrorsTakesNoLonger)
{
    // No list ends, so that looking for its end must not lead through the whole file each time.
    std::string instances;
    for (int i = 1; i <= 100000; ++i)
        instances += "#" + std::to_string(i) + "=IFCPOLYLOOP((#1,\n";
    // The lists are broken, but the instances themselves still count.
    EXPECT_EQ(Read(instances).model.getMapIfcEntities().size(), 100000u);

    // Neither does a text that is no IFC file, and has no quote that could end a text.
    std::string prose;
    // Each word brings one quote, which could be taken for the start of a text.
    for (int i = 0; i < 200000; ++i)
        prose += "isn't ";
    EXPECT_TRUE(Read(prose).model.getMapIfcEntities().empty());

    // A list that is much too long is one error.
    std::string point = "#1=IFCCARTESIANPOINT((0.";
    for (int i = 0; i < 1000; ++i)
        point += ",0.";
    const std::string messages = Read(point + "));").messages;
    EXPECT_EQ(std::ranges::count(messages, '\n'), 1) << messages;
}

// An int ends at 2147483647. One number beyond it makes the numbering start afresh from 1, in the
// order of the old numbers: 5 becomes 1, 99999999999 becomes 2, and the reference follows.
TEST(StepReader, RenumbersInstancesBeyondTheRangeOfInt)
{
    const Read read("#99999999999=IFCLOCALPLACEMENT(#5,$);\n#5=IFCLOCALPLACEMENT($,$);");
    EXPECT_EQ(write(read.model), "#1=IFCLOCALPLACEMENT($,$);\n#2=IFCLOCALPLACEMENT(#1,$);\n");
}

TEST(StepReader, TellsSchemasApart)
{
    const struct
    {
        const char* schema;
        // Other stands for an IFC schema that isn't IFC2X3, Undefined for a schema from another
        // field or none at all.
        IfcPPSchemaVersion version;
    } cases[] = {
        {"FILE_SCHEMA(('IFC2X3'));", IfcPPSchemaVersion::IFC2X3},
        {"FILE_SCHEMA (\n( 'ifc2x3' ) );", IfcPPSchemaVersion::IFC2X3},
        {"FILE_NAME('L'atelier.ifc','',(''),(''),'','','');\nFILE_SCHEMA(('IFC2X3'));", IfcPPSchemaVersion::IFC2X3},
        {"FILE_SCHEMA(('IFC4'));", IfcPPSchemaVersion::Other},
        {"FILE_SCHEMA(('AUTOMOTIVE_DESIGN'));", IfcPPSchemaVersion::Undefined},
        {"", IfcPPSchemaVersion::Undefined},
    };
    // The quote in L'atelier isn't doubled, and the schema after it must be found all the same.
    for (const auto& c : cases)
        EXPECT_EQ(
            Read("", "ISO-10303-21;\nHEADER;\n" + std::string(c.schema) + "\nENDSEC;\n").model.getIfcSchemaVersion(),
            c.version)
            << c.schema;
    EXPECT_EQ(Read("", "%PDF-1.4").model.getIfcSchemaVersion(), IfcPPSchemaVersion::Undefined);
}

// The text must come back letter by letter, so it is given in the form the writer uses: ascending
// numbers, one instance to a line, reals as short as they can be. There is no #2, and the gap
// stays, as numbers that fit are kept.
TEST(StepWriter, WritesWhatItReads)
{
    const std::string instances =
        "#1=IFCSIUNIT(*,.LENGTHUNIT.,.MILLI.,.METRE.);\n"
        "#3=IFCPROPERTYSINGLEVALUE('a''b\\\\c\\X2\\00E40416000A\\X0\\',$,IFCTHERMALTRANSMITTANCEMEASURE(0.24),#1);\n"
        "#4=IFCSITE('0',$,$,$,$,$,$,$,.ELEMENT.,(55,-45,0),$,1.5E-07,$,$);\n"
        "#5=IFCCOMPOSITECURVE((),.U.);\n"
        "#6=IFCPROPERTYENUMERATEDVALUE('a',$,(IFCLABEL(''),IFCCOUNTMEASURE(7),IFCLOGICAL(.F.)),$);\n"
        "#7=IFCPRESENTATIONSTYLEASSIGNMENT((IFCNULLSTYLE(.NULL.)));\n"
        "#8=IFCPIXELTEXTURE(.T.,.F.,.TEXTURE.,$,1,1,3,(\"0FF00AB\"));\n";
    const Read read(instances);
    EXPECT_EQ(read.messages, "");
    EXPECT_EQ(write(read.model), instances);
}

TEST(StepWriter, NumbersReadBackToTheSameBits)
{
    // The fixed seed gives the same numbers in each run.
    std::mt19937_64 random(7);
    std::vector<double> numbers = {
        0.0, 1.0, -1.0, 0.1, 1e22, 1e23, 5e-324, 1.7976931348623157e308, 123456789012345678.0};
    for (int i = 0; i < 20000; ++i) {
        // Random bits taken as a double reach very small and very large magnitudes, which evenly
        // spread values would hardly hit. Infinity and NaN can come of it too and are replaced by
        // 0, since STEP has no form for them.
        const std::uint64_t bits = random();
        double any;
        std::memcpy(&any, &bits, sizeof any);
        numbers.push_back(std::isfinite(any) ? any : 0.0);
        // The shift leaves 34 bits with the sign, so the values reach about 8.6 million either
        // way, with three decimals.
        numbers.push_back(double(std::int64_t(bits) >> 30) / 1000); // such as files hold
    }
    IfcPPModel model;
    for (const double number : numbers) {
        auto point = std::make_shared<IfcCartesianPoint>();
        point->m_Coordinates = {number};
        // Inserted one after the other, the points get #1, #2 and so on, and the last loop relies
        // on that when it looks up i + 1.
        model.insertEntity(point);
    }
    const std::string text = write(model);
    EXPECT_EQ(text.substr(0, text.find('\n')), "#1=IFCCARTESIANPOINT((0.));");
    const Read read(text);
    ASSERT_EQ(read.model.getMapIfcEntities().size(), numbers.size());
    for (std::size_t i = 0; i < numbers.size(); ++i)
        ASSERT_EQ(read.at<IfcCartesianPoint>(int(i) + 1)->m_Coordinates[0], numbers[i]);
}

TEST(StepWriter, RefusesWhatNoReaderCouldUse)
{
    IfcPPModel model;
    const auto placement = std::make_shared<IfcLocalPlacement>();
    model.insertEntity(placement);
    placement->m_PlacementRelTo = std::make_shared<IfcLocalPlacement>();
    EXPECT_THROW(write(model), std::exception); // not in the model
    // Mended before the next part, or the last exception could come from the placement instead of
    // the point.
    placement->m_PlacementRelTo = nullptr;
    const auto point = std::make_shared<IfcCartesianPoint>();
    EXPECT_THROW(point->m_Coordinates = {std::nan("")}, std::exception);
    point->m_Coordinates = {0.0};
    // Assigning a list refuses NaN at once, but a change of m_value goes past that check, so the
    // writer has to look for itself.
    point->m_Coordinates[0].m_value = std::nan("");
    model.insertEntity(point);
    EXPECT_THROW(write(model), std::exception);
}

// The relations of a wall come sorted by number, 5 before 9, though #9 stands first in the file.
// #6 is a relation of another kind and doesn't appear among them.
TEST(IfcModel, InverseAttributesListRelationsInOrder)
{
    Read read("#9=IFCRELDEFINESBYPROPERTIES('c',$,$,$,(#1,#2),$);\n#1=IFCWALL('a',$,$,$,$,$,$,$);\n"
              "#2=IFCWALL('b',$,$,$,$,$,$,$);\n#5=IFCRELDEFINESBYPROPERTIES('d',$,$,$,(#1),$);\n"
              "#6=IFCRELVOIDSELEMENT('e',$,$,$,#1,#7);\n#7=IFCOPENINGELEMENT('f',$,$,$,$,$,$,$);");
    const auto relationsOf = [&](int id) {
        std::vector<int> ids;
        for (const std::shared_ptr<IfcRelDefines>& relation : read.at<IfcWall>(id)->m_IsDefinedBy)
            ids.push_back(relation->m_entity_id);
        return ids;
    };
    EXPECT_EQ(relationsOf(1), (std::vector{5, 9}));
    EXPECT_EQ(relationsOf(2), (std::vector{9}));
    read.at<IfcRelDefines>(9)->m_RelatedObjects.pop_back();
    // Resolving a second time builds the lists anew instead of adding to them: wall 2, just taken
    // out of #9, loses its relation, and wall 1 doesn't get its two twice.
    read.model.resolveInverseAttributes();
    EXPECT_EQ(relationsOf(1), (std::vector{5, 9}));
    EXPECT_EQ(relationsOf(2), (std::vector<int>{}));
}

// Shared pointers alone wouldn't free a ring, since each placement keeps another alive. In a plain
// chain of 300000 each destructor would call the next, deep enough to use up the stack. So the
// links have to be undone when the model ends.
TEST(IfcModel, RingsAndLongChainsEndWithTheModel)
{
    std::weak_ptr<IfcPPEntity> ring;
    {
        // Declared before last and first, so it is destroyed after them and is the last to hold
        // the placements.
        IfcPPModel model;
        std::shared_ptr<IfcLocalPlacement> last, first;
        for (int i = 0; i < 300000; ++i) {
            auto placement = std::make_shared<IfcLocalPlacement>();
            placement->m_PlacementRelTo = last;
            model.insertEntity(placement);
            last = placement;
            first = first ? first : placement;
        }
        // Closes the ring: the first placement now refers to the last, which leads back to it step
        // by step.
        first->m_PlacementRelTo = last;
        ring = first;
    }
    // ring watches without owning, so it tells whether the first placement is really gone.
    EXPECT_TRUE(ring.expired());
}
