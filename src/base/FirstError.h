#pragma once

#include <exception>

namespace common {

// Runs steps that must all be done whatever happens, and keeps the first exception for the end.
class CFirstError
{
public:
    template <class Step>
    void guard(const Step& step)
    {
        try {
            step();
        } catch (...) {
            if (!m_error)
                m_error = std::current_exception();
        }
    }
    void rethrow() const
    {
        if (m_error)
            std::rethrow_exception(m_error);
    }

private:
    std::exception_ptr m_error;
};

} // namespace common
