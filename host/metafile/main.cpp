// Turns the metafile on standard input into svg text on standard output. Runs apart from the application because
// metafiles come from anywhere and their readers trust them.

#include <emf2svg.h>
#include <libwmf/api.h>
#include <libwmf/svg.h>

#include <sys/resource.h>

#include <cstdio>
#include <string>
#include <string_view>
#include <vector>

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

// The library measures text and does nothing at all without fonts. Its own ones are rarely installed.
struct Fonts {
    std::vector<std::string> texts{"/usr/share/fonts/truetype/liberation", "/usr/share/fonts/truetype/liberation2",
                                   "/usr/share/fonts/liberation-fonts"};
    std::vector<char*> folders;
    std::vector<wmfMapping> files;

    Fonts()
    {
        constexpr const char* names[][2] = {
            {"Courier", "LiberationMono-Regular"},      {"Courier-Oblique", "LiberationMono-Italic"},
            {"Courier-Bold", "LiberationMono-Bold"},    {"Courier-BoldOblique", "LiberationMono-BoldItalic"},
            {"Helvetica", "LiberationSans-Regular"},    {"Helvetica-Oblique", "LiberationSans-Italic"},
            {"Helvetica-Bold", "LiberationSans-Bold"},  {"Helvetica-BoldOblique", "LiberationSans-BoldItalic"},
            {"Times-Roman", "LiberationSerif-Regular"}, {"Times-Italic", "LiberationSerif-Italic"},
            {"Times-Bold", "LiberationSerif-Bold"},     {"Times-BoldItalic", "LiberationSerif-BoldItalic"},
            {"Symbol", "LiberationSans-Regular"},
        };
        const size_t folderCount = texts.size();
        for (const auto& [name, file] : names) {
            texts.emplace_back(name);
            texts.push_back(std::string(file) + ".ttf");
        }
        for (size_t i = 0; i < folderCount; ++i)
            folders.push_back(texts[i].data());
        folders.push_back(nullptr);
        for (size_t i = folderCount; i < texts.size(); i += 2)
            files.push_back({texts[i].data(), texts[i + 1].data(), FT_ENCODING_UNICODE});
        files.push_back({});
    }
};

bool convertOld(std::string bytes, std::string& svg)
{
    Fonts fonts;
    wmfAPI* api = nullptr;
    wmfAPI_Options options{};
    options.function = wmf_svg_function;
    options.fontdirs = fonts.folders.data();
    options.font.ps = fonts.files.data();
    constexpr unsigned long flags = WMF_OPT_FUNCTION | WMF_OPT_FONTDIRS | WMF_OPT_FONTMAP | WMF_OPT_IGNORE_NONFATAL;
    if (wmf_api_create(&api, flags, &options) != wmf_E_None)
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
