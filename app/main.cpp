#include "app/Interruption.h"
#include "app/Program.h"

int main(int count, char** arguments) {
    endTidilyWhenInterrupted();
    return runProgram(std::span(arguments, count).subspan(1));
}
