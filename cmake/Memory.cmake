# What programs take their memory from. Sanitizers bring their own, and libraries use that of the program.
add_library(memory INTERFACE)
if(NOT QUORBIN_SANITIZE)
  find_package(mimalloc REQUIRED)
  target_sources(memory INTERFACE ${CMAKE_SOURCE_DIR}/cmake/LargePages.cpp)
  target_link_libraries(memory INTERFACE mimalloc)
endif()
