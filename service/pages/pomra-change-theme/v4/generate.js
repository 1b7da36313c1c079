// New colour schemes: of one to three colours, or of a picture's.

import { call, on, post, start } from "/beautifypando/common/page.js";
import { element, mark, onEscape, tile } from "/beautifypando/common/parts.js";
import { card, messageLine, open, options, scopeRow, setUp, tell } from "./schemes.js";
import { texts } from "./schemetexts.js";

const fromPicture = location.hash.includes("/img");
const mostColors = 3;
const pageSize = 20;
const sampleSide = 72; // pixels

const source = element("div", { id: "source" });
const results = element("div", { id: "results", className: "cards" });
let words = texts.en;
let schemes = [];
let colors = []; // "#rrggbb" or null
let questions = 0;
let showings = 0;
let nextPicture = 0;

async function generate(wanted) {
    const question = ++questions;
    if (!wanted.length) {
        schemes = [];
        showResults();
        return;
    }
    tell("");
    try {
        const answer = await post("/proxy/smart-color/api/search/v1/generate", { colors: wanted }, 15000);
        if (question === questions)
            schemes = answer.records;
    } catch {
        tell(words.offlineTitle);
    }
    showResults();
}

function showResults() {
    results.replaceChildren(...schemes.map(scheme => card(scheme)));
    if (!schemes.length)
        results.append(element("p", { className: "hint" }, fromPicture ? words.pictureHint : words.pickHint));
}

// --- chosen colours ---

async function choose(at, well) {
    const { left, width, bottom } = well.getBoundingClientRect();
    const answer = await call("getSelectColor", { rgb: colors[at] ?? "", x: left + width / 2, y: bottom });
    if (!answer?.select || !answer.rgb)
        return;
    colors[at] = answer.rgb;
    showWells();
}

function showWells() {
    const wells = [...Array(mostColors).keys()].map(at => {
        const well = element("button", { className: "well", title: words.well(at + 1) }, colors[at] ? "" : "+");
        well.setAttribute("aria-label", `${words.well(at + 1)} ${colors[at] ?? ""}`);
        well.style.background = colors[at] ?? "";
        well.addEventListener("click", () => choose(at, well));
        return well;
    });
    const clear = element("button", { id: "clear", disabled: !colors.some(Boolean) }, words.clear);
    clear.addEventListener("click", () => {
        colors = [];
        showWells();
    });
    source.replaceChildren(element("p", { className: "hint" }, words.pickHint), element("div", { className: "wells" }, ...wells), clear);
    generate(colors.filter(Boolean));
}

// --- a picture ---

const distance = (one, other) => one.reduce((sum, part, at) => sum + (part - other[at]) ** 2, 0);
const isPaperOrInk = color => Math.min(...color) > 225 || Math.max(...color) < 30;
const strength = ([r, g, b]) => (Math.max(r, g, b) - Math.min(r, g, b)) / 255;

// The pixels in a few groups of like colours; lively ones count for more than grounds.
function mainColors(pixels) {
    let centers = [...Array(8).keys()].map(at => pixels[Math.floor((at * pixels.length) / 8)]);
    let groups = [];
    for (let round = 0; round < 10; ++round) {
        groups = centers.map(() => []);
        for (const pixel of pixels) {
            const ways = centers.map(center => distance(pixel, center));
            groups[ways.indexOf(Math.min(...ways))].push(pixel);
        }
        centers = groups.map((group, at) =>
            group.length ? [0, 1, 2].map(part => group.reduce((sum, pixel) => sum + pixel[part], 0) / group.length) : centers[at]);
    }
    const order = centers.map((center, at) => ({ center, weight: Math.sqrt(groups[at].length) * (0.08 + strength(center)) }))
        .filter(({ weight }) => weight > 0)
        .sort((one, other) => isPaperOrInk(one.center) - isPaperOrInk(other.center) || other.weight - one.weight);
    const chosen = [];
    for (const { center } of order)
        if (chosen.length < mostColors && (!chosen.length || !isPaperOrInk(center)) && chosen.every(other => distance(center, other) > 4500))
            chosen.push(center);
    return chosen.map(center => `#${center.map(part => Math.round(part).toString(16).padStart(2, "0")).join("")}`);
}

async function readPicture(address) {
    const image = new Image();
    image.src = address;
    try {
        await image.decode();
    } catch {
        tell(words.unreadable);
        return;
    }
    const canvas = Object.assign(document.createElement("canvas"), { width: sampleSide, height: sampleSide });
    const context = canvas.getContext("2d");
    context.drawImage(image, 0, 0, sampleSide, sampleSide);
    const { data } = context.getImageData(0, 0, sampleSide, sampleSide);
    const pixels = [];
    for (let at = 0; at < data.length; at += 4)
        if (data[at + 3] > 128)
            pixels.push([data[at], data[at + 1], data[at + 2]]);
    if (pixels.length)
        await generate(mainColors(pixels));
    else
        tell(words.unreadable);
}

// The deck's pictures are made while the user waits, so the next ones only when the end of the list comes into sight.
const endOfPictures = new IntersectionObserver(entries => {
    if (!entries.some(({ isIntersecting }) => isIntersecting))
        return;
    endOfPictures.disconnect();
    call("getSelectPicture", { offset: nextPicture, limit: pageSize });
});

const kindOf = base64 => (base64.startsWith("/9j") ? "jpeg" : base64.startsWith("R0lG") ? "gif" : base64.startsWith("Qk") ? "bmp" : "png");

async function showPictures() {
    const showing = ++showings;
    endOfPictures.disconnect();
    schemes = [];
    showResults();
    tell("");
    const file = element("button", { id: "file" }, words.file);
    file.addEventListener("click", async () => {
        const answer = await call("getLocalPicture", { sign: "file" });
        if (answer?.result === "fail")
            tell(words.tooLarge);
    });
    const tiles = element("div", { id: "pictures", className: "tiles" });
    tiles.setAttribute("role", "listbox");
    source.replaceChildren(file, tiles);
    const count = (await call("getPictureCount"))?.count ?? 0;
    if (showing !== showings)
        return;
    if (count)
        call("getSelectPicture", { offset: 0, limit: pageSize });
    else
        tiles.replaceChildren(element("p", { className: "hint" }, words.noPictures));
}

on("notifyGetSelectPicture", ({ data, offset, count }) => {
    const tiles = document.getElementById("pictures");
    for (const { title, images } of data) {
        if (!images)
            continue;
        const picture = `data:image/png;base64,${images}`;
        const button = tile({ picture, name: title });
        button.addEventListener("click", () => {
            mark(tiles, button);
            readPicture(picture);
        });
        tiles.append(button);
    }
    if (offset + 1 < count && data.length) {
        nextPicture = offset + 1;
        endOfPictures.observe(tiles.lastElementChild ?? tiles);
    }
});
on("sendImageData", ({ data }) => {
    mark(document.getElementById("pictures"), null);
    readPicture(`data:image/${kindOf(data)};base64,${data}`);
});
on("DocChange", () => fromPicture && showPictures());

// --- the page ---

function build() {
    const title = element("h1", {}, fromPicture ? words.pictureTitle : words.pickTitle);
    const back = element("button", { className: "sign", title: words.back, onclick: () => call("closeAndBackToLastWidget") }, "‹");
    const close = element("button", { className: "sign", title: words.close, onclick: () => call("closeWidget") }, "✕");
    results.setAttribute("role", "listbox");
    document.body.classList.add("modal", "generate");
    document.body.append(element("header", {}, back, title, close), element("div", { id: "options" }),
        element("div", { id: "halves" }, source, results), element("footer", {}, scopeRow(), messageLine()));
    new ResizeObserver(() => call("setDragArea", { x: back.offsetWidth + 12, y: 0, width: title.offsetWidth, height: 48 })).observe(title);
}

async function opened() {
    await open();
    document.getElementById("options").replaceWith(options());
    if (fromPicture)
        await showPictures();
}

async function begin() {
    const language = (await call("getAppInfo"))?.language ?? navigator.language;
    words = texts[language.slice(0, 2)] ?? texts.en;
    setUp(words, showResults);
    build();
    await start(texts);
    onEscape(() => call("closeWidget"));
    on("notifyDisplay", opened);
    call("webLoadFinish");
    await opened();
    if (!fromPicture)
        showWells();
}

begin();
