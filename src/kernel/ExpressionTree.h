#pragma once

#include <memory>
#include <string>
#include <vector>

// A number that expressions name. Those that do see each new value.
class MbTreeVariable
{
public:
    explicit MbTreeVariable(std::wstring name, double value = 0) : m_name(std::move(name)), m_value(value) {}

    const std::wstring& GetName() const { return m_name; }
    double GetValue() const { return m_value; }
    void SetValue(double value) { m_value = value; }

private:
    std::wstring m_name;
    double m_value;
};

// Says what the names in an expression stand for.
class ItEquVarCreator
{
public:
    virtual ~ItEquVarCreator() = default;
    virtual const MbTreeVariable* FindVariable(const std::wstring& name) const = 0; // null for an unknown name
};

// A parsed expression.
class BTreeNode
{
public:
    using Function = double (*)(const double* arguments);

    explicit BTreeNode(double number) : m_number(number) {}
    explicit BTreeNode(const MbTreeVariable& variable) : m_variable(&variable) {}
    BTreeNode(Function function, std::vector<std::unique_ptr<BTreeNode>> arguments)
        : m_function(function), m_arguments(std::move(arguments))
    {}

    // Not a number, or infinite, where the expression has no value, such as 1/0.
    double GetValue() const;
    // In the order of the text, as often as they stand there.
    void GetVariables(std::vector<const MbTreeVariable*>& variables) const;

private:
    double m_number = 0;
    const MbTreeVariable* m_variable = nullptr;
    Function m_function = nullptr;
    std::vector<std::unique_ptr<BTreeNode>> m_arguments; // as many as the function takes, 4 at most
};

// Numbers with a decimal point, names in any script, + - * / ^, parentheses, pi, and the functions that the source file
// lists; angles are in radians. Null for a text that makes no sense or has an unknown name.
std::unique_ptr<BTreeNode> CreateBTreeForExpression(const std::wstring& text, const ItEquVarCreator& variables);
