#include "app/Interruption.h"
#include "app/Program.h"

int main(int count, char** arguments) {
    cleanUpWhenInterrupted();
    return runProgram(std::span(arguments, count).subspan(1));
}
