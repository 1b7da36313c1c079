// Turns the metafile on standard input into svg text on standard output. Runs apart from the application because
// metafiles come from anywhere and their readers trust them.

#include <emf2svg.h>
#include <libwmf/api.h>
#include <libwmf/svg.h>

#include <sys/resource.h>

#include <cstdio>
#include <string>
#include <string_view>

namespace
{

constexpr rlim_t memoryLimit = 512 << 20;
constexpr rlim_t secondsLimit = 10;

void limitResources()
{
    const rlimit memory{memoryLimit, memoryLimit};
    const rlimit seconds{secondsLimit, secondsLimit};
    const rlimit none{0, 0};
    setrlimit(RLIMIT_AS, &memory);
    setrlimit(RLIMIT_CPU, &seconds);
    setrlimit(RLIMIT_CORE, &none);
    setrlimit(RLIMIT_FSIZE, &none); // it has no business with files
}

std::string readAll()
{
    std::string bytes;
    char piece[65536];
    while (const size_t count = fread(piece, 1, sizeof piece, stdin))
        bytes.append(piece, count);
    return bytes;
}

bool convertEnhanced(std::string bytes, std::string& svg)
{
    char nothing[] = "";
    generatorOptions options{};
    options.nameSpace = nothing;
    options.emfplus = true;
    options.svgDelimiter = true;
    char* out = nullptr;
    size_t length = 0;
    if (emf2svg(bytes.data(), bytes.size(), &out, &length, &options) == 0 || !out)
        return false;
    svg.assign(out, length);
    free(out);
    return true;
}

bool convertOld(std::string bytes, std::string& svg)
{
    wmfAPI* api = nullptr;
    wmfAPI_Options options{};
    options.function = wmf_svg_function;
    if (wmf_api_create(&api, WMF_OPT_FUNCTION | WMF_OPT_IGNORE_NONFATAL, &options) != wmf_E_None)
        return false;
    wmf_svg_t* device = WMF_SVG_GetData(api);
    if (wmf_mem_open(api, reinterpret_cast<unsigned char*>(bytes.data()), static_cast<long>(bytes.size())) !=
            wmf_E_None ||
        wmf_scan(api, 0, &device->bbox) != wmf_E_None ||
        wmf_display_size(api, &device->width, &device->height, 96, 96) != wmf_E_None)
        return false;
    device->flags |= WMF_SVG_INLINE_IMAGES;
    device->out = wmf_stream_create(api, nullptr);
    if (!device->out || wmf_play(api, 0, &device->bbox) != wmf_E_None)
        return false;
    char* out = nullptr;
    unsigned long length = 0;
    wmf_stream_destroy(api, device->out, &out, &length);
    if (!out)
        return false;
    svg.assign(out, length);
    return true;
}

} // namespace

int main(int count, char** arguments)
{
    limitResources();
    if (count != 2)
        return 2;
    const std::string_view format = arguments[1];
    std::string svg;
    if (!(format == "emf" ? convertEnhanced(readAll(), svg) : convertOld(readAll(), svg)))
        return 1;
    return fwrite(svg.data(), 1, svg.size(), stdout) == svg.size() && fflush(stdout) == 0 ? 0 : 1;
}
