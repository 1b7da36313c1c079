// Small drawings of the skins that the application gives tables, and of highlighted rows: five rows of four cells, as a
// picture. The application paints the real ones; these only tell them apart.

const rows = 5;
const columns = 4;
const cell = { width: 30, height: 14 };
const white = "FFFFFF";
const dark = "404040";
const band = "F2F2F2";
const grey = "D9D9D9";

const channels = color => [0, 2, 4].map(at => parseInt(color.slice(at, at + 2), 16));
const hex = values => values.map(value => Math.round(value).toString(16).padStart(2, "0")).join("").toUpperCase();
export const mix = (color, other, part) => {
    const to = channels(other);
    return hex(channels(color).map((value, i) => value + (to[i] - value) * part));
};

export function contrastToWhite(color) {
    const [red, green, blue] = channels(color).map(value => {
        const part = value / 255;
        return part <= 0.03928 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4;
    });
    return 1.05 / (0.2126 * red + 0.7152 * green + 0.0722 * blue + 0.05);
}

// Each skin says what a cell is filled with and how its text looks; lines come as [from, to, colour, weight], in cells.
// `a` are the six accents, the leading one first.
const across = (row, color, weight = 1) => [[0, row], [columns, row], color, weight];
const down = (column, color, weight = 1, from = 0) => [[column, from], [column, rows], color, weight];
const around = (color, weight) => [across(0, color, weight), across(rows, color, weight), down(0, color, weight),
    down(columns, color, weight)];
const inner = (count, line) => Array.from({ length: count - 1 }, (_, i) => line(i + 1));

const skins = {
    "-1": a => ({
        fill: (r, c) => (r > 0 && r % 2 === 0 ? band : white),
        text: (r, c) => (r === 0 || c === 0 ? a[0] : dark),
        lines: [...inner(columns, c => down(c, a[0], 0.4)), ...inner(rows, r => across(r, a[0], 0.4)), across(0, a[0], 2),
            across(1, a[0], 2), across(rows, a[0], 2)],
    }),
    0: a => ({
        fill: r => (r === 0 ? a[0] : r % 2 === 1 ? band : white),
        text: r => (r === 0 ? white : dark),
        lines: around(a[0], 1.5),
    }),
    1: a => ({
        fill: (r, c) => (r === 0 ? (c === 0 ? dark : a[0]) : r % 2 === 0 ? band : white),
        text: r => (r === 0 ? white : dark),
        lines: [...inner(columns, c => down(c, white, 1.5)), across(rows, a[0], 1.5)],
    }),
    2: a => ({
        fill: () => white,
        text: (r, c) => (r === 0 || c === 0 ? a[0] : dark),
        lines: [...around(a[0], 0.7), ...inner(columns, c => down(c, a[0], 0.7)), ...inner(rows, r => across(r, a[0], 0.7))],
    }),
    3: a => ({
        fill: (r, c) => (r === 0 ? (c === 0 ? "595959" : a[c - 1]) : r % 2 === 0 ? band : white),
        text: r => (r === 0 ? white : dark),
        lines: [...inner(columns, c => down(c, grey, 0.7, 1)), across(rows, "595959", 1.5)],
    }),
    4: a => ({
        fill: r => (r > 0 && r % 2 === 0 ? mix(a[0], white, 0.88) : white),
        text: () => a[0],
        lines: [across(0, a[0], 1.5), across(1, a[0], 1.5), across(rows, a[0], 1.5)],
    }),
    5: a => ({
        fill: (r, c) => (r === 0 ? (c === 0 ? dark : a[0]) : c === 0 ? white : band),
        text: r => (r === 0 ? white : dark),
        lines: [...inner(columns, c => down(c, white, 3, 1)), ...inner(rows, r => across(r, dark, 0.8)), across(rows, dark, 1.5)],
    }),
    6: a => ({
        fill: (r, c) => (c === 0 ? a[0] : r === 0 ? dark : white),
        text: (r, c) => (r === 0 || c === 0 ? white : dark),
        lines: [...inner(columns, c => down(c, white, 1.5)), ...inner(rows, r => across(r, white, 0.8))],
    }),
    7: a => ({
        fill: (r, c) => (r === 0 ? (c === 0 ? null : a[c]) : c % 2 === 0 ? band : white),
        text: (r, c) => (r === 0 ? (c === 0 ? dark : white) : c === 0 ? a[0] : dark),
        lines: [...inner(rows, r => across(r, "E1E1E1", 0.7)), across(rows, "E1E1E1", 1.5)],
    }),
    8: a => ({
        fill: (r, c) => (r === 0 ? (c === 0 ? null : dark) : c === 0 ? a[r % 6] : r % 2 === 0 ? band : white),
        text: (r, c) => (r === 0 && c === 0 ? dark : r === 0 || c === 0 ? white : dark),
        lines: [...inner(rows, r => across(r, white, 1)), ...inner(columns, c => down(c, white, 1))],
    }),
    9: () => ({
        fill: (r, c) => {
            if (r === 0)
                return c === 0 ? null : "E34D4D";
            return c === 0 ? "3B93BF" : [white, band, grey][((r - 1) % 2) + ((c - 1) % 2)];
        },
        text: (r, c) => (r === 0 && c === 0 ? dark : r === 0 || c === 0 ? white : dark),
        lines: [],
    }),
};
export const skinNumbers = Object.keys(skins).map(Number).sort((a, b) => a - b);

const box = (x, y, width, height, color, more = "") =>
    `<rect x="${x}" y="${y}" width="${width}" height="${height}" fill="#${color}" ${more}/>`;
const bar = (x, y, color) => box(x + cell.width * 0.2, y + cell.height * 0.4, cell.width * 0.6, cell.height * 0.2, color, 'rx="1"');
const line = ([from, to, color, weight]) =>
    `<line x1="${from[0] * cell.width}" y1="${from[1] * cell.height}" x2="${to[0] * cell.width}" y2="${to[1] * cell.height}" stroke="#${color}" stroke-width="${weight}"/>`;
const address = drawing => {
    const room = `-6 -5 ${columns * cell.width + 12} ${rows * cell.height + 10}`;
    return `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="${room}">${drawing}</svg>`)}`;
};
const forEachCell = draw => Array.from({ length: rows * columns }, (_, i) => draw(Math.floor(i / columns), i % columns)).join("");

export function skinPicture(skin, accents) {
    const { fill, text, lines } = skins[skin](accents);
    return address(box(-6, -5, columns * cell.width + 12, rows * cell.height + 10, white) + forEachCell((r, c) => {
        const [x, y, color] = [c * cell.width, r * cell.height, fill(r, c)];
        return (color ? box(x, y, cell.width + 0.3, cell.height + 0.3, color) : "") + bar(x, y, text(r, c));
    }) + lines.map(line).join(""));
}

// How the highlighted row of each style stands out.
const emphases = {
    1: a => ({ fill: white, text: a, line: a }),
    2: a => ({ fill: mix(a, "000000", 0.25), text: white, line: white }),
    3: a => ({ fill: mix(a, white, 0.8), text: mix(a, "000000", 0.25), line: null }),
};

export function emphasisPicture(style, accent) {
    const { fill, text, line: edge } = emphases[style](accent);
    const wider = style === 3 ? 0 : 5;
    const top = 2 * cell.height - wider / 3;
    const frame = edge ? `stroke="#${edge}" stroke-width="1.5"` : "";
    const shadow = wider ? box(-wider + 2, top + 2, columns * cell.width + 2 * wider, cell.height + wider * 0.7, "000000", 'opacity="0.2"') : "";
    const row = box(-wider, top, columns * cell.width + 2 * wider, cell.height + wider * 0.7, fill, frame);
    return address(box(-6, -5, columns * cell.width + 12, rows * cell.height + 10, white) +
        forEachCell((r, c) => box(c * cell.width, r * cell.height, cell.width, cell.height, r % 2 ? white : band) +
            bar(c * cell.width, r * cell.height, grey)) +
        shadow + row + Array.from({ length: columns }, (_, c) => bar(c * cell.width, 2 * cell.height, text)).join(""));
}
