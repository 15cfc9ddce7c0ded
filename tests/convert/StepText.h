#pragma once

#include "base/Exceptions.h"
#include "convert/core/IfcMeasureFactorsProvider.h"
#include "ifc2x3/IfcPPModel.h"
#include "ifc2x3/IfcPPReaderSTEP.h"

#include <gtest/gtest.h>

#include <numbers>

// A few instances as they stand in a file, in millimetres and degrees unless said otherwise.
class StepText
{
public:
    explicit StepText(const std::string& instances, double mmPerUnit = 1)
    {
        factors.setFactors(std::numbers::pi / 180, mmPerUnit);
        IfcPPReaderSTEP().readStreamData("ISO-10303-21;\nHEADER;\nFILE_SCHEMA(('IFC2X3'));\nENDSEC;\nDATA;\n" +
                                             instances + "\nENDSEC;\nEND-ISO-10303-21;\n",
                                         model);
    }

    template <class Entity>
    const Entity& get(int id) const
    {
        return dynamic_cast<const Entity&>(*model.findEntity(id));
    }

    IfcPPModel model;
    aec::ifc::CIfcMeasureFactorsProvider factors;
};

// The message of the IfcImportException that a call ends in; empty when it ends well.
template <class Call>
std::wstring importError(const Call& call)
{
    try {
        call();
    } catch (const aec::IfcImportException& error) {
        EXPECT_NE(error.getClassName(), "");
        return aec::messageOf(error);
    }
    return {};
}
