#include "app/Interruption.h"
#include "app/Program.h"

int main(int count, char** arguments) {
    installSignalHandlers();
    return runProgram(std::span(arguments, count).subspan(1));
}
