# Generates C++ from .proto files. Files whose text hasn't changed aren't written again, so a change in a message
# recompiles only what includes its header.
file(REMOVE_RECURSE ${FRESH})
file(MAKE_DIRECTORY ${FRESH})
execute_process(COMMAND ${PROTOC} --plugin=protoc-gen-records=${PLUGIN} --proto_path=${ROOT}
                        --records_out=${PARAMETER}:${FRESH} ${PROTOS}
                COMMAND_ERROR_IS_FATAL ANY)
file(GLOB_RECURSE written RELATIVE ${FRESH} ${FRESH}/*)
foreach(name IN LISTS written)
    get_filename_component(folder ${OUT}/${name} DIRECTORY)
    file(MAKE_DIRECTORY ${folder})
    file(COPY_FILE ${FRESH}/${name} ${OUT}/${name} ONLY_IF_DIFFERENT)
endforeach()
