// Turns the metafile on standard input into svg text on standard output. Runs apart from the application because
// metafiles come from anywhere and their readers trust them.

#include <emf2svg.h>
#include <libwmf/api.h>
#include <libwmf/svg.h>

#include <sys/resource.h>

#include <algorithm>
#include <clocale>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <string_view>
#include <vector>

namespace
{

// 512 << 20 is 536870912 bytes. The shift is done in int, where this still fits; 2048 << 20 would
// not.
constexpr rlim_t memoryLimit = 512 << 20;
// This is processor time, so waiting for slow input doesn't count against it.
constexpr rlim_t secondsLimit = 10;

void limitResources()
{
    // The soft and the hard limit are equal, so an ordinary process can't raise them again later.
    const rlimit memory{memoryLimit, memoryLimit};
    const rlimit seconds{secondsLimit, secondsLimit};
    const rlimit none{0, 0};
    setrlimit(RLIMIT_AS, &memory);
    setrlimit(RLIMIT_CPU, &seconds);
    setrlimit(RLIMIT_CORE, &none);
    // The limit concerns regular files only. Output through a pipe still works, but standard
    // output redirected into a file would fail.
    setrlimit(RLIMIT_FSIZE, &none); // it has no business with files
}

// Reads until fread gives 0, which is the end of input as well as an error. The result may be
// empty and may contain null bytes, so its size counts and not a terminator.
std::string readAll()
{
    std::string bytes;
    char piece[65536];
    while (const size_t count = fread(piece, 1, sizeof piece, stdin))
        bytes.append(piece, count);
    return bytes;
}

// Takes its own copy of the bytes because the library wants a writable pointer. svg is changed
// only on success.
bool convertEnhanced(std::string bytes, std::string& svg)
{
    // The option is a char*, to which a string literal doesn't convert, hence the array. It has to
    // live until emf2svg returns.
    char nothing[] = "";
    generatorOptions options{};
    options.nameSpace = nothing;
    options.emfplus = true;
    options.svgDelimiter = true;
    char* out = nullptr;
    size_t length = 0;
    if (emf2svg(bytes.data(), bytes.size(), &out, &length, &options) == 0 || !out)
        return false;
    // The text is copied by its stated length before the buffer, which the library allocated and
    // the caller owns, is freed.
    svg.assign(out, length);
    free(out);
    return true;
}

// The library writes every colour as the nearest one of these names. So each colour of the file is exchanged for one
// of them before it reads the file, and the names for the colours in what it has written. Black, white and greys
// are not among them: they stand for themselves, also where the file doesn't choose a colour.
struct NamedColor {
    const char* name;
    uint32_t rgb;
};
// The position in this table is the link to Colors::m_colors: entry i stands for the colour
// m_colors[i]. No value may occur twice. That is why aqua is here without cyan and fuchsia without
// magenta: the library could answer with the other name, and it would not be found again.
constexpr NamedColor namedColors[] = {
    {"aliceblue", 0xF0F8FF},
    {"antiquewhite", 0xFAEBD7},
    {"aqua", 0x00FFFF},
    {"azure", 0xF0FFFF},
    {"beige", 0xF5F5DC},
    {"bisque", 0xFFE4C4},

    {"blanchedalmond", 0xFFEBCD},
    {"blueviolet", 0x8A2BE2},
    {"burlywood", 0xDEB887},
    {"cadetblue", 0x5F9EA0},
    {"chartreuse", 0x7FFF00},
    {"chocolate", 0xD2691E},
    {"cornflowerblue", 0x6495ED},
    {"cornsilk", 0xFFF8DC},
    {"crimson", 0xDC143C},
    {"darkblue", 0x00008B},
    {"darkcyan", 0x008B8B},
    {"darkgoldenrod", 0xB8860B},
    {"darkgreen", 0x006400},
    {"darkkhaki", 0xBDB76B},
    {"darkmagenta", 0x8B008B},
    {"darkolivegreen", 0x556B2F},
    {"darkorange", 0xFF8C00},
    {"darkorchid", 0x9932CC},
    {"darkred", 0x8B0000},
    {"darksalmon", 0xE9967A},
    {"darkseagreen", 0x8FBC8F},
    {"darkslateblue", 0x483D8B},
    {"darkturquoise", 0x00CED1},
    {"darkviolet", 0x9400D3},
    {"deeppink", 0xFF1493},
    {"deepskyblue", 0x00BFFF},
    {"dodgerblue", 0x1E90FF},
    {"firebrick", 0xB22222},
    {"floralwhite", 0xFFFAF0},
    {"forestgreen", 0x228B22},
    {"fuchsia", 0xFF00FF},
    {"gainsboro", 0xDCDCDC},
    {"ghostwhite", 0xF8F8FF},
    {"gold", 0xFFD700},
    {"greenyellow", 0xADFF2F},
    {"honeydew", 0xF0FFF0},
    {"hotpink", 0xFF69B4},
    {"indianred", 0xCD5C5C},
    {"indigo", 0x4B0082},
    {"ivory", 0xFFFFF0},
    {"lavender", 0xE6E6FA},
    {"lavenderblush", 0xFFF0F5},
    {"lawngreen", 0x7CFC00},
    {"lemonchiffon", 0xFFFACD},
    {"lightblue", 0xADD8E6},
    {"lightcoral", 0xF08080},
    {"lightcyan", 0xE0FFFF},
    {"lightgoldenrodyellow", 0xFAFAD2},
    {"lightgreen", 0x90EE90},
    {"lightpink", 0xFFB6C1},
    {"lightsalmon", 0xFFA07A},
    {"lightseagreen", 0x20B2AA},
    {"lightskyblue", 0x87CEFA},
    {"lightsteelblue", 0xB0C4DE},
    {"lightyellow", 0xFFFFE0},
    {"lime", 0x00FF00},
    {"limegreen", 0x32CD32},
    {"linen", 0xFAF0E6},
    {"maroon", 0x800000},
    {"mediumaquamarine", 0x66CDAA},
    {"mediumblue", 0x0000CD},
    {"mediumorchid", 0xBA55D3},
    {"mediumpurple", 0x9370DB},
    {"mediumseagreen", 0x3CB371},
    {"mediumslateblue", 0x7B68EE},
    {"mediumspringgreen", 0x00FA9A},
    {"mediumturquoise", 0x48D1CC},
    {"mediumvioletred", 0xC71585},
    {"midnightblue", 0x191970},
    {"mintcream", 0xF5FFFA},
    {"mistyrose", 0xFFE4E1},
    {"moccasin", 0xFFE4B5},
    {"navajowhite", 0xFFDEAD},
    {"navy", 0x000080},
    {"oldlace", 0xFDF5E6},
    {"olive", 0x808000},
    {"olivedrab", 0x6B8E23},
    {"orangered", 0xFF4500},
    {"palegoldenrod", 0xEEE8AA},
    {"palegreen", 0x98FB98},
    {"paleturquoise", 0xAFEEEE},
    {"palevioletred", 0xDB7093},
    {"papayawhip", 0xFFEFD5},
    {"peachpuff", 0xFFDAB9},
    {"peru", 0xCD853F},
    {"plum", 0xDDA0DD},
    {"powderblue", 0xB0E0E6},
    {"rosybrown", 0xBC8F8F},
    {"royalblue", 0x4169E1},
    {"saddlebrown", 0x8B4513},
    {"sandybrown", 0xF4A460},
    {"seashell", 0xFFF5EE},
    {"sienna", 0xA0522D},

    {"snow", 0xFFFAFA},
    {"teal", 0x008080},
    {"thistle", 0xD8BFD8},
    {"tomato", 0xFF6347},
    {"wheat", 0xF5DEB3},
    {"whitesmoke", 0xF5F5F5},
    {"yellowgreen", 0x9ACD32},
};

// Reads up to 4 bytes, lowest first: 34 12 gives 0x1234. Bytes past the end of the file count as
// zero, so callers that need a real value check the range themselves.
uint32_t numberAt(const std::string& file, size_t place, int bytes)
{
    uint32_t result = 0;
    for (int i = 0; i < bytes && place + i < file.size(); ++i)
        result |= uint32_t(static_cast<unsigned char>(file[place + i])) << (8 * i);
    return result;
}

// A record by its offset in the file, not by pointer. The size is in bytes and includes the 6
// bytes of size and function. Offsets stay valid while the file is mended and recoloured because
// both overwrite in place and never change its length.
struct Record {
    size_t start;
    size_t size;
    uint32_t function;
};

// Walks from record to record by their stated sizes. It ends at the first size that can't be true
// and keeps the records found before it.
std::vector<Record> recordsOf(const std::string& file)
{
    constexpr size_t placingHeader = 22;
    constexpr size_t header = 18;
    constexpr size_t shortest = 6;
    std::vector<Record> records;
    size_t start = header + (file.starts_with("\xD7\xCD\xC6\x9A") ? placingHeader : 0);
    while (start + shortest <= file.size()) {
        // Sizes are stored in units of 2 bytes: 7 means 14 bytes. Widening before the doubling
        // keeps 0x80000000 from wrapping to 0.
        const size_t size = 2 * size_t(numberAt(file, start, 4));
        // A size below 6 would let the loop stand still or step into the middle of a record. The
        // subtraction can't wrap because the loop condition has put start below the file size.
        if (size < shortest || size > file.size() - start)
            break;
        records.push_back({start, size, numberAt(file, start + 4, 2)});
        start += size;
    }
    return records;
}

// Where in a record its bitmap stands; 0 for records without one.
size_t bitmapIn(uint32_t function)
{
    // Offsets count from the start of the record, so 22 is the 6 bytes of size and function plus
    // 16 bytes of parameters. Whether the record is that long is left to mendBitmap, which gets
    // its end.
    switch (function) {
    case 0x0142: // brush
        return 10;
    case 0x0940: // copied
        return 22;
    case 0x0D33: // set to the device
        return 24;
    case 0x0B41: // stretched
        return 26;
    case 0x0F43: // stretched, with a use of colours
        return 28;
    default:
        return 0;
    }
}

// The library misreads two usual forms of bitmaps. One that counts no colours has all that its depth allows, and they
// would be taken for its first pixels; one of negative height begins with its top row.
void mendBitmap(std::string& file, size_t info, size_t end)
{
    // The counterpart of numberAt for 4 bytes. It checks no range, so it may be used only after
    // the check of the header below.
    const auto put = [&](size_t place, uint32_t value) {
        for (size_t i = 0; i < 4; ++i)
            file[info + place + i] = static_cast<char>(value >> (8 * i));
    };
    enum Place : size_t { Width = 4, Height = 8, Depth = 14, Packing = 16, ColorCount = 32, End = 40 };
    // The whole header of 40 bytes must lie in the record, and the bitmap must itself claim at
    // least that much; shorter kinds have other places for these fields.
    if (info + End > end || numberAt(file, info, 4) < End)
        return;
    const uint32_t depth = numberAt(file, info + Depth, 2);
    // Up to 8 bits a pixel is a number in a colour table, so 0 colours at depth 8 becomes 1 << 8 =
    // 256. This has to come before the count is read again below to find the pixels.
    if (depth > 0 && depth <= 8 && numberAt(file, info + ColorCount, 4) == 0)
        put(ColorCount, 1 << depth);

    constexpr size_t masks = 3; // as a way of packing, and their number
    // Negated in 64 bits, since the lowest 32-bit height has no positive counterpart in 32 bits.
    const int64_t height = -int64_t(int32_t(numberAt(file, info + Height, 4)));
    const size_t colors = numberAt(file, info + ColorCount, 4) + (numberAt(file, info + Packing, 4) == masks ? masks : 0);
    // The table has 4 bytes for each colour: a header of 40 bytes and 256 colours put the pixels
    // at info + 1064.
    const size_t pixels = info + numberAt(file, info, 4) + 4 * colors;
    // Rows are filled up to whole groups of 4 bytes. 10 pixels of 24 bits are 240 bits, (240 + 31)
    // / 32 = 8 groups, so 32 bytes.
    const size_t row = (size_t(numberAt(file, info + Width, 4)) * depth + 31) / 32 * 4;
    // After the sign change a height of 0 or less means that the rows already begin at the bottom,
    // or that there are none. The order matters: row is tested before the division and pixels
    // before the subtraction. Dividing avoids a product that might overflow.
    if (height <= 0 || row == 0 || pixels > end || (end - pixels) / row < size_t(height))
        return;
    put(Height, uint32_t(height));
    char* rows = file.data() + pixels;
    // Swaps from the outside inwards. Of 5 rows it swaps 0 with 4 and 1 with 3, and the middle one
    // stays.
    for (size_t top = 0, bottom = size_t(height) - 1; top < bottom; ++top, --bottom)
        std::swap_ranges(rows + top * row, rows + (top + 1) * row, rows + bottom * row);
}

// The constructor rewrites the colours in the file itself, so it must run before the library reads
// the file; restored then belongs to the svg made from that very file. The file must outlive the
// object, which holds a reference to it.
class Colors
{
public:
    explicit Colors(std::string& file)
        : m_file(file)
    {
        for (const Record& record : recordsOf(file))
            if (const size_t place = colorIn(record.function); place > 0 && place + 4 <= record.size)
                exchange(record.start + place);
    }

    // "fill:steelblue" becomes "fill:#4472c4".
    std::string restored(const std::string& svg) const
    {
        // Everything from done onwards is not yet copied. Each hit copies up to and including its
        // colon, adds the number and moves done behind the name, so text without a hit passes
        // unchanged.
        std::string result;
        size_t done = 0;
        for (size_t colon = svg.find(':'); colon != std::string::npos; colon = svg.find(':', colon + 1)) {
            const std::string_view before = std::string_view(svg).substr(0, colon);
            // A name that runs to the end of the text gives npos, which min turns into the size.
            const size_t end = std::min(svg.find_first_not_of("abcdefghijklmnopqrstuvwxyz", colon + 1), svg.size());
            const std::string_view name = std::string_view(svg).substr(colon + 1, end - colon - 1);
            // Only names that were really given out are looked up, so "none" or an unused name
            // stays as it is.
            for (size_t i = 0; i < m_colors.size() && (before.ends_with("fill") || before.ends_with("stroke")); ++i) {
                if (name != namedColors[i].name)
                    continue;
                char text[8];
                snprintf(text, sizeof text, "#%06x", m_colors[i]);
                result.append(svg, done, colon + 1 - done).append(text);
                done = end;
            }
        }
        return result.append(svg, done);
    }

private:
    // Where in a record its colour stands; 0 for records without one.
    static size_t colorIn(uint32_t function)
    {
        // Counted from the start of the record like in bitmapIn: a brush has 2 bytes of style
        // before its colour, 6 + 2 = 8, and a pen has 6 bytes, 6 + 6 = 12.
        switch (function) {
        case 0x02FC: // brush
            return 8;
        case 0x02FA: // pen
            return 12;
        case 0x0209: // text
        case 0x0201: // background
        case 0x041F: // pixel
        case 0x0419: // flood
            return 6;
        default:
            return 0;
        }
    }

    void exchange(size_t place)
    {
        if (place + 3 > m_file.size())
            return;
        const uint32_t bgr = numberAt(m_file, place, 3);
        // The file has red first, so read as a number blue is on top. The bytes 44 72 C4 read as
        // 0xC47244 and become 0x4472C4.
        const uint32_t rgb = (bgr & 0xFF) << 16 | (bgr & 0xFF00) | bgr >> 16;
        if (rgb == 0 || rgb == 0xFFFFFF)
            return;
        // The index of a known colour, or the size of the list for a new one. A colour used by
        // many records thus takes one name.
        const size_t i = std::find(m_colors.begin(), m_colors.end(), rgb) - m_colors.begin();
        // Must stand before push_back: it keeps the list from outgrowing the table, which is
        // indexed by i below.
        if (i == std::size(namedColors))
            return; // no name is left, the nearest must do
        if (i == m_colors.size())
            m_colors.push_back(rgb);
        for (int part = 0; part < 3; ++part)
            m_file[place + part] = static_cast<char>(namedColors[i].rgb >> (16 - 8 * part));
    }

    std::string& m_file;
    std::vector<uint32_t> m_colors; // by the number of the name that stands for them
};

// The library states the place and size of each picture twice: in its attributes and in a transform over them.
void placeOnce(std::string& svg)
{
    constexpr std::string_view attribute = "transform=\"";
    for (size_t image = svg.find("<image"); image != std::string::npos; image = svg.find("<image", image + 1)) {
        const size_t transform = svg.find(attribute, image);
        // The test for npos comes first because adding the length of the attribute to it would
        // wrap around to a search from the start.
        const size_t end = transform == std::string::npos ? transform : svg.find('"', transform + attribute.size());
        // A transform that comes after the link belongs to something later and must stay. The
        // erased part includes the closing quote.
        if (end != std::string::npos && transform < svg.find("xlink:href", image))
            svg.erase(transform, end + 1 - transform);
    }
}

// With no target mbstowcs only checks and counts. It goes by the LC_CTYPE that main has set, and
// reads up to the first null byte.
bool isUtf8(const std::string& text)
{
    return mbstowcs(nullptr, text.c_str(), 0) != static_cast<size_t>(-1);
}

// Latin-1 codes equal the first 256 of Unicode, so two bytes are enough: 0xE9 becomes 0xC3 0xA9.
std::string utf8OfLatin(const std::string& text)
{
    std::string result;
    for (const char letter : text) {
        const auto code = static_cast<unsigned char>(letter);
        if (code < 0x80) {
            result += letter;
        } else {
            result += static_cast<char>(0xC0 | code >> 6);
            result += static_cast<char>(0x80 | (code & 0x3F));
        }
    }
    return result;
}

// The library measures text and does nothing at all without fonts. Its own ones are rarely installed.
struct Fonts {
    // Owns the characters that folders and files point to. First the folders, then name and file
    // in turn. A copy of the struct would still point into the old one, and it has to outlive the
    // library's use of the options.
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
        // Pointers are taken only now that texts is complete. Growing it moves the strings, and
        // short ones carry their characters with them.
        for (size_t i = 0; i < folderCount; ++i)
            folders.push_back(texts[i].data());
        // The null pointer ends the list for the library, as the empty mapping below ends the
        // other.
        folders.push_back(nullptr);
        for (size_t i = folderCount; i < texts.size(); i += 2)
            files.push_back({texts[i].data(), texts[i + 1].data(), FT_ENCODING_UNICODE});
        files.push_back({});
    }
};

bool convertOld(std::string bytes, std::string& svg)
{
    // Works in the order file, library, text: bitmaps and colours are changed in bytes before the
    // library opens them, and the svg is corrected after it has played them.
    for (const Record& record : recordsOf(bytes))
        if (const size_t place = bitmapIn(record.function))
            mendBitmap(bytes, record.start + place, record.start + record.size);
    const Colors colors(bytes);
    Fonts fonts;
    wmfAPI* api = nullptr;
    wmfAPI_Options options{};
    options.function = wmf_svg_function;
    options.fontdirs = fonts.folders.data();
    options.font.ps = fonts.files.data();
    // Each flag tells the library that the matching field of options is filled in; without it the
    // field is ignored.
    constexpr unsigned long flags = WMF_OPT_FUNCTION | WMF_OPT_FONTDIRS | WMF_OPT_FONTMAP | WMF_OPT_IGNORE_NONFATAL;
    if (wmf_api_create(&api, flags, &options) != wmf_E_None)
        return false;
    wmf_svg_t* device = WMF_SVG_GetData(api);
    // The order is fixed: the scan needs the opened file and finds the bounds, from which the
    // display size is reckoned at 96 dots an inch.
    if (wmf_mem_open(api, reinterpret_cast<unsigned char*>(bytes.data()), static_cast<long>(bytes.size())) !=
            wmf_E_None ||
        wmf_scan(api, 0, &device->bbox) != wmf_E_None ||
        wmf_display_size(api, &device->width, &device->height, 96, 96) != wmf_E_None)
        return false;
    // Pictures must go into the text itself, since the process may write no files.
    device->flags |= WMF_SVG_INLINE_IMAGES;
    // No file name makes it a stream in memory, whose buffer wmf_stream_destroy hands over below.
    device->out = wmf_stream_create(api, nullptr);
    if (!device->out || wmf_play(api, 0, &device->bbox) != wmf_E_None)
        return false;
    char* out = nullptr;
    unsigned long length = 0;
    wmf_stream_destroy(api, device->out, &out, &length);
    if (!out)
        return false;
    svg = colors.restored({out, length});
    placeOnce(svg);
    // One invalid sequence makes the whole text count as Latin-1.
    if (!isUtf8(svg))
        svg = utf8OfLatin(svg);
    return true;
}

} // namespace

// Ends with 0 for a written svg, 1 for a failed conversion or output and 2 for a wrong number of
// arguments.
int main(int count, char** arguments)
{
    // Has to come before the first byte is read, so that reading is limited too.
    limitResources();
    // isUtf8 depends on this. Only the character type is set, so numbers keep their decimal point.
    setlocale(LC_CTYPE, "C.UTF-8");
    if (count != 2)
        return 2;
    const std::string_view format = arguments[1];
    std::string svg;
    // Anything but "emf" is taken for the old format.
    if (!(format == "emf" ? convertEnhanced(readAll(), svg) : convertOld(readAll(), svg)))
        return 1;
    // A failure to write may show only when the buffer is flushed, so both results count.
    return fwrite(svg.data(), 1, svg.size(), stdout) == svg.size() && fflush(stdout) == 0 ? 0 : 1;
}
