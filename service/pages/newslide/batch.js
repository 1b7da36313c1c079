// Several new slides at once, in the order in which they are ticked.

import { call, log, show, start } from "../common/page.js";
import { addStates, element, onEscape } from "../common/parts.js";
import { fetchSets, fillFilters, kindTexts, shapeOf, slideTile, slidesOf } from "./catalogue.js";

const texts = {
    en: {
        ...kindTexts.en,
        hint: "Tick the slides that you want, in their order.",
        colors: "My colors",
        fonts: "My fonts",
        design: "My design",
        insert: count => (count ? `Insert ${count}` : "Insert"),
        themes: "Change theme…",
    },
    zh: {
        ...kindTexts.zh,
        hint: "请按顺序勾选需要的幻灯片。",
        colors: "我的颜色",
        fonts: "我的字体",
        design: "我的设计",
        insert: count => (count ? `插入 ${count} 张` : "插入"),
        themes: "更换主题…",
    },
};

const kindRow = element("div", { className: "choices" });
const countRow = element("div", { className: "choices" });
const list = element("main", { id: "list", className: "content tiles", hidden: true });
const hint = element("p", { className: "grows" });
const insertButton = element("button", { id: "insert", className: "primary", disabled: true });
const themes = element("button", { id: "themes" });
const switches = Object.fromEntries(["colors", "fonts", "design"].map(name => [name, element("input", { type: "checkbox", id: name, checked: true })]));

const filter = { kind: "text", items: 3 };
let words;
let screenType = 2;
let sets = [];
let ticked = []; // ids

function update() {
    for (const made of list.children) {
        const at = ticked.indexOf(made.sid);
        made.setAttribute("aria-selected", at >= 0);
        made.querySelector(".place")?.remove();
        if (at >= 0)
            made.querySelector(".picture").append(element("span", { className: "place" }, String(at + 1)));
    }
    insertButton.disabled = !ticked.length;
    insertButton.textContent = words.insert(ticked.length);
}

function showSlides() {
    const tiles = slidesOf(sets, filter.kind, filter.items).map(({ set, slide }) => {
        const made = Object.assign(slideTile(set, slide), { sid: slide.sid });
        made.onclick = () => {
            ticked = ticked.includes(slide.sid) ? ticked.filter(other => other !== slide.sid) : [...ticked, slide.sid];
            update();
        };
        return made;
    });
    list.replaceChildren(...tiles);
    list.scrollTop = 0;
    update();
    show(tiles.length ? "list" : "empty");
}

async function load() {
    show("loading");
    try {
        screenType = window.host?.properties?.screenType ?? 2;
        document.documentElement.style.setProperty("--height", shapeOf(screenType));
        sets = await fetchSets(screenType);
        fillFilters(words, kindRow, countRow, sets, filter, showSlides);
    } catch (error) {
        log("error", error.message);
        show("offline");
    }
}

// The deck's design brings its colours and fonts.
function follow() {
    for (const name of ["colors", "fonts"]) {
        switches[name].disabled = switches.design.checked;
        switches[name].checked ||= switches.design.checked;
    }
}

async function insert() {
    const flags = { isUserColor: switches.colors.checked, isUserFont: switches.fonts.checked, isUserLayout: switches.design.checked };
    const slides = ticked;
    ticked = [];
    update();
    await call("insertSlides", {
        download_mbs: slides.map(id => ({ id, ...flags })),
        entrance: "newslide_batch",
        info_collect: { resource_id: String(slides[0]) },
    });
    call("closePopupWidget");
}

export async function open() {
    document.body.append(
        element("header", { className: "bar" }, hint, themes),
        element("div", { className: "bar" }, kindRow, countRow),
        list,
        element("footer", {}, ...Object.entries(switches).map(([name, box]) => element("label", {}, box, element("span", { id: `${name}Text` }))),
            element("p"), insertButton));
    list.setAttribute("role", "listbox");
    addStates(list, load);
    words = await start(texts);
    hint.textContent = words.hint;
    themes.textContent = words.themes;
    for (const name in switches)
        document.getElementById(`${name}Text`).textContent = words[name];
    switches.design.onchange = follow;
    follow();
    insertButton.onclick = insert;
    themes.onclick = () => {
        call("closePopupWidget");
        call("openThemeWidget", { entrance: "newslide" });
    };
    onEscape(() => call("closePopupWidget"));
    call("webLoadFinish");
    call("showView");
    // The deck may have another form when the popup opens again.
    document.addEventListener("visibilitychange", () => {
        if (!document.hidden && (window.host?.properties?.screenType ?? 2) !== screenType)
            load();
    });
    await load();
}
