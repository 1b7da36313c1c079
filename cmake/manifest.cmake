# Writes manifest.json beside an add-on library: name, version, library, digest.
file(SHA256 "${LIBRARY}" digest)
get_filename_component(folder "${LIBRARY}" DIRECTORY)
get_filename_component(file "${LIBRARY}" NAME)
file(WRITE "${folder}/manifest.json"
    "{ \"name\": \"${NAME}\", \"version\": \"${VERSION}\", \"library\": \"${file}\", \"digest\": \"${digest}\" }\n")
