# The solid modelling kernel. Only host/geometry/kernel includes its headers.
find_path(OCC_INCLUDE BRepAlgoAPI_Fuse.hxx PATH_SUFFIXES opencascade REQUIRED)
add_library(opencascade INTERFACE)
target_include_directories(opencascade SYSTEM INTERFACE ${OCC_INCLUDE})
foreach(part TKernel TKMath TKG2d TKG3d TKGeomBase TKBRep TKGeomAlgo TKTopAlgo TKPrim TKBO TKBool TKOffset TKFillet TKMesh TKShHealing)
  find_library(OCC_${part} ${part} REQUIRED)
  target_link_libraries(opencascade INTERFACE ${OCC_${part}})
endforeach()
