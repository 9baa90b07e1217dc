# The memory allocator of the programs, which their libraries use as well. Sanitizers bring their own.
add_library(memory INTERFACE)
if(NOT QUORBIN_SANITIZE)
  find_package(mimalloc REQUIRED)
  target_sources(memory INTERFACE ${CMAKE_SOURCE_DIR}/cmake/LargePages.cpp)
  target_link_libraries(memory INTERFACE mimalloc)
endif()
