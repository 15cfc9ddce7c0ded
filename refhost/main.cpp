#include <cstdio>

int main()
{
    std::fputs("refhost: no call is available yet\n", stderr);
    return 1;
}
