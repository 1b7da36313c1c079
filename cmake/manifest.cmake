# Writes the manifest of an add-on: name, version, library, digest.
file(SHA256 "${LIBRARY}" digest)
file(RELATIVE_PATH library "${FOLDER}" "${LIBRARY}")
file(WRITE "${FOLDER}/manifest.json"
    "{ \"name\": \"${NAME}\", \"version\": \"${VERSION}\", \"library\": \"${library}\", \"digest\": \"${digest}\" }\n")
