#pragma once

#include <memory>
#include <string>

class IfcPPModel;

struct IfcPPMessage
{
    enum Type
    {
        Information = 0,
        Error = 6
    };

    Type m_type;
    std::wstring m_text; // names the line and the instance
};

// Reads an ISO 10303-21 file into a model: removeComments, readStreamHeader, then readStreamData with the same text.
//
// What is broken goes to the message callback and costs no more than itself: a value of the wrong type stays unset, an
// instance of an unknown class is left out. Numbers of instances that don't fit into an int are given anew.
class IfcPPReaderSTEP
{
public:
    using MessageCallBack = void (*)(void* object, std::shared_ptr<IfcPPMessage> message);

    void setMessageCallBack(void* object, MessageCallBack function);

    // Overwrites comments with blanks, so that lines keep their numbers.
    void removeComments(std::string& content) const;

    // Sets the header, the file name and the schema version, which stays Undefined when the text is no IFC file.
    void readStreamHeader(const std::string& content, IfcPPModel& model) const;

    // Replaces the model's entities by those of the text, and sets its units.
    void readStreamData(const std::string& content, IfcPPModel& model) const;

private:
    void* m_object = nullptr;
    MessageCallBack m_callBack = nullptr;
};
