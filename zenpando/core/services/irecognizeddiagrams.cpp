/*
 * Holds the single registered keeper of diagrams, null until set; setting it transfers no
 * ownership.
 */
#include "zenpando/core/services/irecognizeddiagrams.h"

namespace
{

IRecognizedDiagrams* g_diagrams = nullptr;

} // namespace

IRecognizedDiagrams* recognizedDiagrams()
{
    return g_diagrams;
}

void setRecognizedDiagrams(IRecognizedDiagrams* diagrams)
{
    g_diagrams = diagrams;
}
