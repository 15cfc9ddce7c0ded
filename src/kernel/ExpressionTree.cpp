/*
 * Turns the text of a formula into a tree of nodes and computes the tree's value. The parser reads
 * the text from left to right without going back, with one method for each level of precedence,
 * and each level returns either a finished node or null. A null is handed up through the callers,
 * so one bad spot makes the whole result null. Names are looked up while parsing, so a tree holds
 * only numbers, function pointers and pointers to variables. Variables are read anew at each
 * evaluation and must therefore outlive the tree.
 */
#include "kernel/ExpressionTree.h"

#include <charconv>
#include <cmath>
#include <numbers>

namespace {

using Node = std::unique_ptr<BTreeNode>;

// parseCall picks a row by name and number of arguments together, so pow(2) matches none and the
// text is refused. GetValue has room for 4 arguments, so a row that takes more needs a larger
// array there. Here ln is the natural logarithm and log the decimal one: log(100) is 2.
constexpr struct
{
    const wchar_t* name;
    std::size_t arguments;
    BTreeNode::Function function;
} c_functions[] = {
    {L"abs", 1, [](const double* x) { return std::abs(x[0]); }},
    {L"sqrt", 1, [](const double* x) { return std::sqrt(x[0]); }},
    {L"pow", 2, [](const double* x) { return std::pow(x[0], x[1]); }},
    {L"exp", 1, [](const double* x) { return std::exp(x[0]); }},
    {L"ln", 1, [](const double* x) { return std::log(x[0]); }},
    {L"log", 1, [](const double* x) { return std::log10(x[0]); }},
    {L"sin", 1, [](const double* x) { return std::sin(x[0]); }},
    {L"cos", 1, [](const double* x) { return std::cos(x[0]); }},
    {L"tan", 1, [](const double* x) { return std::tan(x[0]); }},
    {L"asin", 1, [](const double* x) { return std::asin(x[0]); }},
    {L"acos", 1, [](const double* x) { return std::acos(x[0]); }},
    {L"atan", 1, [](const double* x) { return std::atan(x[0]); }},
    {L"atan2", 2, [](const double* x) { return std::atan2(x[0], x[1]); }},
    {L"min", 2, [](const double* x) { return std::min(x[0], x[1]); }},
    {L"max", 2, [](const double* x) { return std::max(x[0], x[1]); }},
    {L"round", 1, [](const double* x) { return std::round(x[0]); }},
    {L"floor", 1, [](const double* x) { return std::floor(x[0]); }},
    {L"ceil", 1, [](const double* x) { return std::ceil(x[0]); }},
};

bool isDigit(wchar_t c)
{
    return c >= L'0' && c <= L'9';
}

// What isn't ASCII is a letter of some script, but for the few spaces.
bool isNameCharacter(wchar_t c)
{
    // Digits count, so x2 is one name. A name still can't begin with a digit, because parseValue
    // tests for numbers first.
    return isDigit(c) || (c >= L'a' && c <= L'z') || (c >= L'A' && c <= L'Z') || c == L'_' ||
           (c > 0xA0 && c != 0x202F && c != 0x3000 && !(c >= 0x2000 && c <= 0x200B));
}

// sum = product {(+|-) product}, product = sign {(*|/) sign}, sign = {+|-} power, power = value [^ sign]
class Parser
{
public:
    // Keeps a pointer into the text and a reference to the variables, so both must outlive the
    // parser.
    Parser(const std::wstring& text, const ItEquVarCreator& variables) : m_next(text.c_str()), m_variables(variables) {}

    // The text has to be used up: in "2 3" the sum ends after 2, look() then finds 3, and the
    // result is null.
    Node parse()
    {
        Node sum = parseSum();
        return sum && look() == L'\0' ? std::move(sum) : nullptr;
    }

private:
    // Skips blanks and control characters but never the terminator. Afterwards m_next stands on
    // the character returned, which parseSign relies on when it reads *m_next.
    wchar_t look()
    {
        while (*m_next != L'\0' && *m_next <= L' ')
            ++m_next;
        return *m_next;
    }

    // Moves on by one character if it is c, else skips only blanks. It must not be asked for the
    // null character, as that would step past the end of the text.
    bool take(wchar_t c)
    {
        const bool isThere = look() == c;
        m_next += isThere;
        return isThere;
    }

    // Accepts null operands and answers null, so the callers can pass on the right side without
    // checking it.
    static Node apply(BTreeNode::Function function, Node a, Node b)
    {
        if (!a || !b)
            return nullptr;
        std::vector<Node> arguments;
        arguments.push_back(std::move(a));
        arguments.push_back(std::move(b));
        return std::make_unique<BTreeNode>(function, std::move(arguments));
    }

    // Folds to the left as it reads: 8-3-2 becomes (8-3)-2, which is 3. A failed operand makes
    // left null, and that ends the loop.
    Node parseSum()
    {
        Node left = parseProduct();
        while (left)
            if (take(L'+'))
                left = apply([](const double* x) { return x[0] + x[1]; }, std::move(left), parseProduct());
            else if (take(L'-'))
                left = apply([](const double* x) { return x[0] - x[1]; }, std::move(left), parseProduct());
            else
                break;
        return left;
    }

    // Works as parseSum does, one level tighter: 8/4*2 is (8/4)*2, which is 4.
    Node parseProduct()
    {
        Node left = parseSign();
        while (left)
            if (take(L'*'))
                left = apply([](const double* x) { return x[0] * x[1]; }, std::move(left), parseSign());
            else if (take(L'/'))
                left = apply([](const double* x) { return x[0] / x[1]; }, std::move(left), parseSign());
            else
                break;
        return left;
    }

    Node parseSign()
    {
        // Each minus flips the flag, so --3 is 3. A loop rather than recursion keeps a long run of
        // signs off the stack. The sign covers the whole power that follows: -2^2 is -4.
        bool isNegative = false;
        for (; look() == L'-' || look() == L'+'; ++m_next)
            isNegative ^= *m_next == L'-';
        Node power = parsePower();
        return isNegative ? apply([](const double* x) { return x[0] * x[1]; }, std::make_unique<BTreeNode>(-1.),
                                  std::move(power))
                          : std::move(power);
    }

    Node parsePower()
    {
        constexpr int deepest = 500; // a text may nest as deep as it likes, the stack may not
        // Parentheses, function arguments and exponents all come back through this method, so this
        // one counter bounds the recursion of the parser.
        if (m_depth == deepest)
            return nullptr;
        ++m_depth;
        Node base = parseValue();
        // The exponent is read by parseSign, which allows 2^-1 and groups to the right: 2^3^2 is
        // 2^9, which is 512.
        if (base && take(L'^'))
            base = apply([](const double* x) { return std::pow(x[0], x[1]); }, std::move(base), parseSign());
        --m_depth;
        return base;
    }

    Node parseValue()
    {
        // Stays valid for the tests below, since a take() that fails doesn't move past c.
        const wchar_t c = look();
        if (take(L'(')) {
            Node inner = parseSum();
            return take(L')') ? std::move(inner) : nullptr;
        }
        if (isDigit(c) || c == L'.')
            return parseNumber();
        return isNameCharacter(c) ? parseName() : nullptr;
    }

    // Copies the characters into a narrow string, because std::from_chars doesn't read wide ones.
    // It expects a point whatever the locale.
    Node parseNumber()
    {
        double whole = 0, digits = 0;
        const auto readDigits = [&] {
            const wchar_t* first = m_next;
            for (; isDigit(*m_next); ++m_next)
                m_number += char(*m_next);
            // Counts the digits on both sides of the point together, so "5." and ".5" are numbers
            // and a lone "." is not.
            digits += double(m_next - first);
        };
        m_number.clear();
        readDigits();
        if (*m_next == L'.') {
            m_number += '.';
            ++m_next;
            readDigits();
        }
        if (digits == 0)
            return nullptr;
        // May point just behind the terminator, so it is read only once an e has been seen.
        const wchar_t* exponent = m_next + 1;
        if (*m_next == L'e' || *m_next == L'E') {
            exponent += *exponent == L'+' || *exponent == L'-';
            // Without a digit the e is left unread, and the test for a name character below then
            // refuses texts such as "2e+". With one, 2e3 gives 2000.
            if (isDigit(*exponent)) {
                for (; m_next != exponent; ++m_next)
                    m_number += char(*m_next);
                readDigits();
            }
        }
        const char* end = m_number.data() + m_number.size();
        const auto [last, error] = std::from_chars(m_number.data(), end, whole);
        // Refuses numbers out of range, such as 1e999, and a number that runs into a name, such as
        // 2x: there is no implied multiplication.
        const bool isWhole = error == std::errc() && last == end && !isNameCharacter(*m_next);
        return isWhole ? std::make_unique<BTreeNode>(whole) : nullptr;
    }

    Node parseName()
    {
        std::wstring name;
        for (; isNameCharacter(*m_next); ++m_next)
            name += *m_next;
        // A name before a parenthesis is taken as a call even if a variable has that name.
        if (take(L'('))
            return parseCall(name);
        // Variables come before the constant, so one named pi hides it.
        if (const MbTreeVariable* variable = m_variables.FindVariable(name))
            return std::make_unique<BTreeNode>(*variable);
        return name == L"pi" ? std::make_unique<BTreeNode>(std::numbers::pi) : nullptr;
    }

    Node parseCall(const std::wstring& name)
    {
        std::vector<Node> arguments;
        // Runs at least once, so abs() is refused: parseSum finds no value before the closing
        // parenthesis.
        do {
            arguments.push_back(parseSum());
            if (!arguments.back())
                return nullptr;
        } while (take(L','));
        if (!take(L')'))
            return nullptr;
        for (const auto& known : c_functions)
            if (name == known.name && arguments.size() == known.arguments)
                return std::make_unique<BTreeNode>(known.function, std::move(arguments));
        return nullptr;
    }

    const wchar_t* m_next;
    const ItEquVarCreator& m_variables;
    // A member rather than a local, so that its memory is reused from number to number.
    std::string m_number;
    int m_depth = 0;
};

} // namespace

// The constructors set only one of the three kinds, and the two pointers tell which: with both
// null, the node is a number. The recursion goes as deep as the tree.
double BTreeNode::GetValue() const
{
    if (m_variable)
        return m_variable->GetValue();
    if (!m_function)
        return m_number;
    double values[4];
    for (std::size_t i = 0; i < m_arguments.size(); ++i)
        values[i] = m_arguments[i]->GetValue();
    return m_function(values);
}

// Appends to what the vector already holds.
void BTreeNode::GetVariables(std::vector<const MbTreeVariable*>& variables) const
{
    if (m_variable)
        variables.push_back(m_variable);
    for (const Node& argument : m_arguments)
        argument->GetVariables(variables);
}

std::unique_ptr<BTreeNode> CreateBTreeForExpression(const std::wstring& text, const ItEquVarCreator& variables)
{
    // The parser's depth limit doesn't bound this: 1+1+1 is read in a loop, yet each operator adds
    // a level on the left. Evaluating and destroying the tree recurse through those levels, about
    // 5000 for the longest such text.
    constexpr std::size_t longest = 10000; // a tree can be as deep as its text is long
    return text.size() <= longest ? Parser(text, variables).parse() : nullptr;
}
