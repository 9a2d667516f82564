#include <cstdio>

int main() {
    std::puts("Headless player " VERSION);
    return 0;
}
