# precompile(NAME HEADER...): makes a library NAME; whoever links it is compiled with these headers precompiled.
#
# They are compiled outside the checkout, in a folder named by all that they are made from. So every checkout names
# the same file, and ccache shares the objects between them.
function(precompile name)
  set(text "")
  foreach(header ${ARGN})
    file(READ ${CMAKE_SOURCE_DIR}/${header} part)
    string(APPEND text "${part}")
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${header})
  endforeach()

  string(TOUPPER "${CMAKE_BUILD_TYPE}" type)
  separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${type}}")
  get_directory_property(options COMPILE_OPTIONS)
  get_directory_property(definitions COMPILE_DEFINITIONS)
  list(TRANSFORM definitions PREPEND -D)
  list(APPEND flags -std=c++${CMAKE_CXX_STANDARD} ${options} ${definitions})

  # The system's headers are those of its packages.
  execute_process(COMMAND dpkg-query -W clang-19 libc6-dev libglm-dev libgtest-dev libstdc++*-dev
                  OUTPUT_VARIABLE versions ERROR_QUIET)
  string(MD5 hash "${CMAKE_CXX_COMPILER} ${CMAKE_CXX_COMPILER_VERSION} ${versions} ${flags} ${text}")
  execute_process(COMMAND sh -c "mkdir -p \"$1\" 2>/dev/null && test -w \"$1\" && printf %s \"$1\"" --
                          "$ENV{HOME}/.cache/client-build" OUTPUT_VARIABLE cache)
  if(NOT cache)
    set(cache ${CMAKE_BINARY_DIR}/precompiled)  # a home folder that can't be written
  endif()
  set(folder ${cache}/${hash})

  file(LOCK ${folder} DIRECTORY GUARD FUNCTION)  # another checkout may be at it
  if(NOT EXISTS ${folder}/headers.pch)
    file(WRITE ${folder}/headers.h "${text}")
    execute_process(COMMAND ${CMAKE_CXX_COMPILER} ${flags} -Xclang -fno-pch-timestamp -fpch-instantiate-templates
                            -x c++-header headers.h -o headers.pch
                    WORKING_DIRECTORY ${folder} COMMAND_ERROR_IS_FATAL ANY)
  endif()
  add_library(${name} INTERFACE)
  target_compile_options(${name} INTERFACE "SHELL:-Xclang -include-pch -Xclang \"${folder}/headers.pch\"")
endfunction()
