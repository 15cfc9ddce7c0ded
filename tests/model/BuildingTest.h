/*
 * Sets up a small model in memory for tests that need levels and walls. Objects are built on a
 * shared host, which takes its attribute values from the table here, and are then handed to one
 * transaction; the id that comes back is the handle for later lookups and sets. Nothing here
 * commits, so tests work on the open transaction. GoogleTest builds a new fixture for each test,
 * so neither objects nor changed attributes carry over to the next one.
 */
#pragma once

#include "aecmath/Precise.h"
#include "model/TestAttributes.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "model/storage/ObjectSet.h"
#include "model/storage/ShapeStorage.h"
#include "model/storage/Transaction.h"

namespace aec::test {

// A building under construction: a transaction over an empty model, and objects with the attributes of a plain host.
class BuildingTest : public testing::Test
{
protected:
    // TestAttributes looks values up with at(), which throws for a missing key, so an attribute
    // that an element reads has to be listed here. The literal's type goes into the value as well:
    // 3000. is a double, 1 an int, 1u an unsigned.
    TestAttributes attributes{{{eAttribute::LevelName, L"Level"},
                               {eAttribute::WallHeight, 3000.},
                               {eAttribute::WallThickness, 200.},
                               {eAttribute::WallElevation, 0.},
                               {eAttribute::WallAlignment, 1},
                               {eAttribute::WallOffset, 0.},
                               {eAttribute::WallLayerDirection, 1},
                               {eAttribute::WallLevelId, unsigned(ReservedItemId::ItemNoName)},
                               {eAttribute::WallMaterial, 1},
                               {eAttribute::WallReinforcementStyleId, 1},
                               {eAttribute::WallMark, L""},
                               {eAttribute::RoofThickness, 300.},
                               {eAttribute::RoofElevation, 0.},
                               {eAttribute::RoofSlopeKind, 1},
                               {eAttribute::RoofSlopeAngle, 30.},
                               {eAttribute::RoofSlopeElevation, 0.},
                               {eAttribute::RoofSlopeOverhang, 0.},
                               {eAttribute::RoofMaterial, 1},
                               {eAttribute::RoofLevelId, unsigned(ReservedItemId::ItemNoName)},
                               {eAttribute::RoofMark, L""},
                               {eAttribute::RoomNumber, L""},
                               {eAttribute::RoomName, L""},
                               {eAttribute::RoomPerimeter, 0.},
                               {eAttribute::RoomArea, 0.},
                               {eAttribute::RoomVolume, 0.},
                               {eAttribute::RoomHeight, 3000.},
                               {eAttribute::RoomElevation, 0.},
                               {eAttribute::RoomLevelId, unsigned(ReservedItemId::ItemNoName)},
                               {eAttribute::WindowForm, 1},
                               {eAttribute::WindowCuttingMode, 1u},
                               {eAttribute::WindowFirstFormParameter, 2100.},
                               {eAttribute::WindowSecondFormParameter, 1000.},
                               {eAttribute::WindowThirdFormParameter, 200.},
                               {eAttribute::WindowFourthFormParameter, 300.},
                               {eAttribute::WindowElevation, 0.},
                               {eAttribute::WindowMark, L""},
                               {eAttribute::WindowLevelId, unsigned(ReservedItemId::ItemNoName)},
                               {eAttribute::WindowReinforcementStyleId, 1},
                               {eAttribute::WindowPlaceholderOffset, 0.},
                               {eAttribute::WindowFirstPlaceholderFlag, false},
                               {eAttribute::WindowSecondPlaceholderFlag, false},
                               {eAttribute::WindowOpeningSide, 1},
                               {eAttribute::WindowStyleId, 1}}};
    // Holds the address of the table above, so a test that changes a default there changes it for
    // this host too.
    ObjectHost host{.attributeDescriptionMap = &attributes};
    drawing::CShapeStorage storage;
    // Declared after storage because members are initialised in order of declaration and the
    // transaction is built from it.
    CTransaction model{storage, {}};

    std::uint32_t addLevel(double elevation)
    {
        auto level = std::make_unique<drawing::CLevel>(host);
        level->setElevation(elevation);
        return model.create(std::move(level));
    }

    // The level's elevation is not read here: a caller who wants the wall at a height of 3000
    // passes 3000 as elevation, whatever the level says.
    std::uint32_t addWall(const aecmath::CElement2D& baseline, std::uint32_t levelId = ReservedItemId::ItemNoName,
                          double elevation = 0, double height = 3000)
    {
        auto wall = std::make_unique<drawing::CWall>(host);
        wall->setLevelId(levelId);
        wall->setPlacement(MbPlacement3D({0, 0, elevation}));
        wall->setHeight(height);
        // The baseline is in global coordinates, so it is set once the placement is known.
        wall->setGlobalBaseline(baseline);
        return model.create(std::move(wall));
    }

    // The cast's result is dereferenced at once, so the id must belong to a wall of this model.
    const drawing::CWall& wall(std::uint32_t id) const { return *shapeCast<drawing::CWall>(model.get(id)); }
    CObjectSet set(const CItemIdSet& ids) const { return {model, ids}; }
    CObjectSet all() const { return {model, CObjectSet::Content::All}; }
};

} // namespace aec::test
