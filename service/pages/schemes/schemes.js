// The user's own diagram in other arrangements. The application paints them one by one; a click applies one.

import { call, on, parse, show, start } from "../common/page.js";
import { addStates, element, fillRow, mark, onEscape, showProgress, tile } from "../common/parts.js";

const texts = {
    en: {
        items: "Number of items",
        loading: "Looking for arrangements…",
        emptyTitle: "There is no room for another arrangement",
        emptyHint: "Move other things away from the diagram, then try again.",
        failedTitle: "The diagram couldn't be arranged",
        current: "Current",
        choose: "Click an arrangement to use it.",
        removes: n => (n === 1 ? "The last item will be removed." : `The last ${n} items will be removed.`),
        adds: n => (n === 1 ? "One item will be added, as a copy." : `${n} items will be added, as copies.`),
        single: "Single item",
        staggered: "Staggered",
        inPlace: "In their places",
        forms: ["One row", "One column", "Two rows", "Two columns", "Three rows", "Three columns", "Steps"],
    },
    zh: {
        items: "项目数量",
        loading: "正在查找排列方式…",
        emptyTitle: "没有空间容纳其他排列",
        emptyHint: "请将其他内容移离图示，然后重试。",
        failedTitle: "无法重新排列图示",
        current: "当前",
        choose: "点击一种排列即可应用。",
        removes: n => `将删除最后 ${n} 项。`,
        adds: n => `将复制并新增 ${n} 项。`,
        single: "单项",
        staggered: "错落",
        inPlace: "保持原位",
        forms: ["一行", "一列", "两行", "两列", "三行", "三列", "阶梯"],
    },
};

const offeredCounts = [1, 2, 3, 4, 5, 6];

const find = id => document.getElementById(id);
const list = find("schemes");
const counts = find("counts");

let words = texts.en;
let offer = { schemes: [] };
let pictures = new Map();
let count = 0;
let painting = false;
let applying = false;

// "5-23" has five items. The tens tell how they were placed, the last digit their form.
function nameOf({ scheme, count }) {
    const number = Number(scheme.split("-")[1]);
    if (count === 1)
        return words.single;
    if (number > 30)
        return words.inPlace;
    return number > 20 ? words.staggered : words.forms[(number % 10) - 1];
}

function tileOf(entry) {
    const button = tile({ picture: pictures.get(entry.scheme), name: nameOf(entry), className: "scheme" });
    button.dataset.scheme = entry.scheme;
    if (entry.scheme === offer.current) {
        button.classList.add("current");
        button.querySelector(".name").append(element("span", { className: "badge" }, words.current));
    }
    button.addEventListener("click", () => apply(entry.scheme, button));
    return button;
}

function showState(id) {
    show(id);
    for (const part of document.querySelectorAll("header, footer"))
        part.hidden = id !== "schemes";
}

function showSchemes() {
    list.replaceChildren(...offer.schemes.filter(entry => entry.count === count).map(tileOf));
    mark(list, list.querySelector(".current"));
    const more = count - offer.itemCount;
    find("message").textContent = more < 0 ? words.removes(-more) : more > 0 ? words.adds(more) : words.choose;
    find("message").classList.toggle("problem", more < 0);
}

// On the count that is nearest to the chosen one and has something to show.
function showOffer(otherwise) {
    const possible = offeredCounts.filter(number => offer.schemes.some(entry => entry.count === number));
    if (!possible.length) {
        showState(otherwise);
        return;
    }
    count = possible.reduce((best, number) => (Math.abs(number - count) <= Math.abs(best - count) ? number : best));
    fillRow(counts, offeredCounts.map(number => ({ value: number, text: number })), count, number => {
        count = number;
        showSchemes();
    });
    for (const button of counts.children) {
        button.disabled = !possible.includes(Number(button.dataset.value));
        button.classList.toggle("one-more", Number(button.dataset.value) === offer.itemCount + 1);
    }
    showSchemes();
    showState("schemes");
    counts.querySelector("[aria-checked=true]").focus();
}

function showPainting() {
    showProgress(find("progress"), painting ? (100 * pictures.size) / offer.schemes.length : null);
}

async function load() {
    showState("loading");
    pictures = new Map();
    const answer = await call("getSchemes", { width: 480, height: 270, callback: "onSchemePicture" });
    if (!answer?.schemes) {
        showState("failed");
        return;
    }
    offer = answer;
    count = offer.itemCount;
    painting = offer.schemes.length > 0;
    list.style.setProperty("--height", `${100 / offer.aspect}%`);
    showPainting();
    showOffer("empty");
}

async function apply(scheme, button) {
    if (applying)
        return;
    if (scheme === offer.current) {
        call("closeWindow");
        return;
    }
    applying = true;
    mark(list, button);
    list.setAttribute("aria-busy", "true");
    const answer = await call("applyScheme", { scheme });
    applying = false;
    list.removeAttribute("aria-busy");
    if (answer?.result) {
        call("closeWindow");
        return;
    }
    painting = false;
    showState("failed");
}

window.onSchemePicture = text => {
    const { scheme, base64 } = parse(text);
    pictures.set(scheme, `data:image/jpeg;base64,${base64}`);
    list.querySelector(`[data-scheme="${scheme}"] img`)?.setAttribute("src", pictures.get(scheme));
    showPainting();
};

on("schemesFinished", () => {
    if (!painting)
        return;
    painting = false;
    showPainting();
    const painted = offer.schemes.filter(entry => pictures.has(entry.scheme));
    if (painted.length < offer.schemes.length) {
        offer.schemes = painted;
        showOffer("failed");
    }
});

onEscape(() => call("closeWindow"));

addStates(list, load);
start(texts).then(table => {
    words = table;
    call("webLoadFinish");
    call("showView");
    load();
});
