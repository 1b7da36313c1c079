// All slides as pictures, one of them large: as they were, and as they are in the copy.

import { callLater } from "/beautifypando/common/page.js";
import { element, fillRow, mark, tile } from "/beautifypando/common/parts.js";

const find = id => document.getElementById(id);
const list = find("slides");
const width = 960;

let height = 540;
let slides = []; // { tile, original, current }
let shown = 0;
let side = "before";
let words;
let onShown = () => {};

const addressOf = slide => (side === "after" && slide.current) || slide.original;

function paint(slide) {
    const address = addressOf(slide);
    if (address)
        slide.tile.querySelector("img").src = address;
    if (slide === slides[shown] && address)
        find("large").src = address;
}

async function fetchPicture(index, type) {
    const answer = await callLater("getSlideThumbnail", { index: index + 1, width, height, type, format: "jpeg" });
    return answer?.result || "";
}

export const count = () => slides.length;
export const current = () => shown + 1;

export function showSlide(index) {
    shown = index;
    mark(list, slides[index].tile);
    slides[index].tile.scrollIntoView({ block: "nearest" });
    paint(slides[index]);
    onShown(index + 1);
}

export function showSide(value) {
    side = value;
    const entries = ["before", "after"].map(name => ({ value: name, text: words[name] }));
    fillRow(find("side"), entries, side, showSide);
    slides.forEach(paint);
}

// The pictures come one after the other, so that the first are there at once.
export async function begin(table, amount, ratio, listener) {
    words = table;
    onShown = listener;
    height = Math.round(width / ratio);
    list.style.setProperty("--height", `${100 / ratio}%`);
    slides = Array.from({ length: amount }, (_, index) => {
        const made = tile({ className: "slide" });
        made.querySelector(".picture").append(element("div", { className: "spinner" }));
        made.querySelector(".picture").dataset.number = index + 1;
        made.setAttribute("aria-label", words.slideNumber(index + 1));
        made.addEventListener("click", () => showSlide(index));
        made.addEventListener("focus", () => made.matches(":focus-visible") && showSlide(index));
        return { tile: made, original: "", current: "" };
    });
    list.replaceChildren(...slides.map(slide => slide.tile));
    if (!amount)
        return;
    showSide("before");
    for (const [index, slide] of slides.entries()) {
        slide.original = await fetchPicture(index, "original");
        paint(slide);
        if (index === 0)
            showSlide(0);
    }
}

export function setWorking(numbers, isWorking) {
    for (const number of numbers)
        slides[number - 1]?.tile.classList.toggle("working", isWorking);
}

export function setFailed(numbers) {
    for (const [index, slide] of slides.entries())
        slide.tile.classList.toggle("failed", numbers.includes(index + 1));
}

// An empty address keeps the picture that is there.
export function renew(number, address) {
    const slide = slides[number - 1];
    if (!slide || !address)
        return;
    slide.current = address;
    paint(slide);
}

export async function fetchAgain(numbers = slides.map((_, index) => index + 1)) {
    for (const number of numbers)
        renew(number, await fetchPicture(number - 1, "current"));
}
