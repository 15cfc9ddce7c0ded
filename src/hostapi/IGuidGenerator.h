#pragma once

namespace aec {

struct Guid;

// Where the GlobalIds of exported products, property sets and quantities come from. Every call gives a new one; a host
// that wants to repeat an export byte by byte gives the same sequence again.
class IGuidGenerator
{
public:
    virtual ~IGuidGenerator() = default;
    virtual Guid generate() = 0;
};

} // namespace aec
