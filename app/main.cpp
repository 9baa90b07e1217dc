#include "app/Interruption.h"
#include "app/Program.h"

int main(int count, char** arguments) {
    stopTidilyWhenInterrupted();
    const int exitCode = runProgram(std::span(arguments, count).subspan(1));
    endIfInterrupted();
    return exitCode;
}
