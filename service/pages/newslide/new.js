// New slides behind the current one: single slides, sets of one look, the deck's own layouts, and what was used lately.

import { layoutName, lookName } from "../common/names.js";
import { call, log, show, start } from "../common/page.js";
import { addStates, element, fillRow, onEscape, tile } from "../common/parts.js";
import { fetchSets, fillFilters, kindTexts, shapeOf, slideTile, slidesOf, templateInfo } from "./catalogue.js";

const texts = {
    en: {
        ...kindTexts.en,
        slides: "Slides",
        sets: "Sets",
        layouts: "Layouts",
        recent: "Recent",
        keepLook: "Keep the template's look",
        blank: "Blank slide",
        insertTicked: count => (count === 1 ? "Insert 1 slide" : `Insert ${count} slides`),
        insertFrame: "Title, contents, section and end",
        wholeDeck: "Use for the whole deck",
        ownLayouts: "Layouts of your deck",
        presets: "Plain slides",
        noRecent: "The slides that you insert will be here.",
        notEditable: "This deck can't be changed now.",
    },
    zh: {
        ...kindTexts.zh,
        slides: "幻灯片",
        sets: "套装",
        layouts: "版式",
        recent: "最近使用",
        keepLook: "保留模板外观",
        blank: "空白幻灯片",
        insertTicked: count => `插入 ${count} 张幻灯片`,
        insertFrame: "标题、目录、章节和结尾",
        wholeDeck: "用于整个文稿",
        ownLayouts: "本文稿的版式",
        presets: "简洁幻灯片",
        noRecent: "您插入过的幻灯片会显示在这里。",
        notEditable: "当前无法修改此文稿。",
    },
};

const tabs = element("div", { className: "tabs grows" });
const keepLook = element("input", { type: "checkbox", id: "keepLook" });
const keepText = element("span");
const kindRow = element("div", { className: "choices" });
const countRow = element("div", { className: "choices" });
const filters = element("div", { className: "bar" }, kindRow, countRow);
const list = element("main", { id: "list", className: "content tiles", hidden: true });
const footer = element("footer", { hidden: true });

const filter = { kind: "text", items: 3 };
let words;
let screenType = 2;
let sets = null;
let tab = "slides";

// How bright the deck is, by the corners of the current slide.
async function isDeckDark() {
    const slideIndex = await call("getSlideIndex");
    const picture = slideIndex > 0 ? await call("getSlideThumbnail", { slideIndex, width: 64, height: 36, format: "png" }) : null;
    if (!picture)
        return undefined;
    const image = element("img", { src: `data:image/png;base64,${picture}` });
    await image.decode();
    const canvas = element("canvas", { width: 64, height: 36 });
    const context = canvas.getContext("2d");
    context.drawImage(image, 0, 0);
    const { data } = context.getImageData(0, 0, 64, 36);
    const light = [];
    for (let i = 0; i < data.length; i += 4)
        light.push(0.3 * data[i] + 0.59 * data[i + 1] + 0.11 * data[i + 2]);
    return light.sort((a, b) => a - b)[light.length >> 1] < 128;
}

const request = () => ({ templateScreenType: screenType, useSourceFormat: keepLook.checked });

function report(set, slide, way) {
    return { entry: "new", page_way: way, page_name: tab, resource_name: slide?.stp ?? "", set_name: set.name, items: String(slide?.items ?? "") };
}

function insert(set, slide, slot = "insertOnlineSlide") {
    call(slot, { ...request(), templateInfo: templateInfo(set, slide), infoCollect: report(set, slide, "single") });
}

function showSlides() {
    const tiles = slidesOf(sets, filter.kind, filter.items).map(({ set, slide }) => {
        const made = slideTile(set, slide);
        made.onclick = () => insert(set, slide);
        return made;
    });
    list.replaceChildren(...tiles);
    list.scrollTop = 0;
    show(tiles.length ? "list" : "empty");
}

// Slides of several sets can't be inserted at once: a tick in another set begins anew.
function showSets() {
    let ticked = null; // { set, places }
    const button = (text, act) => element("button", { textContent: text, onclick: act });
    const insertButton = Object.assign(button("", () => {
        const { set, places } = ticked;
        call("insertMultiOnlineSlide", { ...request(), showDownloadWindow: true, templateInfo: set, selectSlideIndex: places, infoCollect: report(set, null, "set") });
    }), { className: "primary" });
    const update = () => {
        for (const made of list.querySelectorAll(".tile")) {
            const at = made.set === ticked?.set ? ticked.places.indexOf(made.place) : -1;
            made.setAttribute("aria-selected", at >= 0);
            made.querySelector(".place")?.remove();
            if (at >= 0)
                made.querySelector(".picture").append(element("span", { className: "place" }, String(at + 1)));
        }
        insertButton.disabled = !ticked?.places.length;
        insertButton.textContent = words.insertTicked(ticked?.places.length ?? 0);
    };
    const designArguments = set => ({
        ...request(),
        templateInfo: { ...set, id: String(set.tid) },
        infoCollect: report(set, null, "deck"),
        templateSplitType: 0,
    });
    const parts = sets.flatMap(set => {
        const frame = button(words.insertFrame, () => call("insertMultiOnlineSlideByType", {
            ...request(),
            templateId: set.tid,
            selectSlideType: ["title", "contents", "sectionTitle", "endPage"],
            infoCollect: report(set, null, "set"),
        }));
        const deck = button(words.wholeDeck, () => ticked?.set === set && ticked.places.length
            ? call("beautifyDocumentWithSpecialTemplateAndInsertSlides", { ...designArguments(set), selectSlideIndex: ticked.places })
            : call("beautifyDocumentWithSpecialTemplate", { ...designArguments(set), showDownloadWindow: true }));
        deck.className = "wholeDeck";
        frame.hidden = !["title", "contents", "sectionTitle", "endPage"].every(kind => set.sids.some(slide => slide.stp === kind));
        deck.hidden = frame.hidden || !set.hasLook; // it would take the deck's look and give none
        const few = set.sids.map((slide, place) => ({ slide, place })).filter(({ slide }, _, all) =>
            all.find(other => other.slide.stp === slide.stp && other.slide.items === slide.items).slide === slide);
        const tiles = few.map(({ slide, place }) => {
            const made = Object.assign(slideTile(set, slide), { set, place });
            made.onclick = () => {
                const places = ticked?.set === set ? ticked.places : [];
                ticked = { set, places: places.includes(place) ? places.filter(other => other !== place) : [...places, place] };
                update();
            };
            return made;
        });
        return [element("div", { className: "set" }, element("h2", {}, lookName(set.name)), frame, deck), ...tiles];
    });
    list.replaceChildren(...parts);
    list.scrollTop = 0;
    footer.replaceChildren(element("p"), insertButton);
    footer.hidden = false;
    update();
    show(parts.length ? "list" : "empty");
}

async function showLayouts() {
    const picture = thumb => `data:image/png;base64,${thumb}`;
    const own = (await call("getMasterLayoutThumbnails", { templateScreenType: screenType, page: 1, pageNum: 60, width: 320, height: 240, isKeepPageRatio: true })) ?? [];
    const presets = (await call("getLocalThumbnails", { templateScreenType: screenType, page: 1, pageNum: 12, thumbWidth: 320, thumbHeight: screenType === 1 ? 240 : 180 })) ?? [];
    if (tab !== "layouts")
        return;
    const insertLocal = info => call("insertLocalSlide", { ...request(), templateInfo: info, infoCollect: { entry: "new", page_name: tab } });
    const blank = element("button", { id: "blank", textContent: words.blank, onclick: () => {
        call("insertBlankSlide");
        call("finishCommand");
    } });
    const made = (entry, info) => Object.assign(tile({ picture: picture(entry.thumb), name: layoutName(entry.name) }), { onclick: () => insertLocal(info) });
    const heading = (text, ...more) => element("div", { className: "set" }, element("h2", {}, text), ...more);
    list.replaceChildren(
        heading(words.ownLayouts, blank),
        ...own.map(entry => made(entry, { layoutId: entry.layoutId })),
        ...(presets.length ? [heading(words.presets)] : []),
        ...presets.map(entry => made({ ...entry, name: "" }, { bPresetLayout: true, templatePath: entry.path })));
    list.scrollTop = 0;
    show("list");
}

async function showRecent() {
    const ids = (await call("getRecentThumbnails", { templateScreenType: screenType })) ?? [];
    const tiles = ids.flatMap(({ sid }) => sets.flatMap(set => set.sids.filter(slide => String(slide.sid) === sid).map(slide => {
        const made = slideTile(set, slide);
        made.onclick = () => insert(set, slide, "insertRecentSlide");
        return made;
    })));
    list.replaceChildren(...(tiles.length ? tiles : [element("div", { className: "set" }, element("p", {}, words.noRecent))]));
    list.scrollTop = 0;
    show("list");
}

async function showTab(name) {
    tab = name;
    footer.hidden = true;
    filters.hidden = tab !== "slides";
    show("loading");
    try {
        if (tab !== "layouts")
            sets ??= await fetchSets(screenType, await isDeckDark());
        if (tab !== name)
            return;
        if (tab === "slides")
            fillFilters(words, kindRow, countRow, sets, filter, showSlides);
        else
            await { sets: showSets, layouts: showLayouts, recent: showRecent }[tab]();
    } catch (error) {
        log("error", error.message);
        filters.hidden = true;
        show("offline");
    }
}

export async function open() {
    document.body.append(element("header", { className: "bar" }, tabs, element("label", {}, keepLook, keepText)), filters, list, footer);
    list.setAttribute("role", "listbox");
    addStates(list, () => showTab(tab));
    words = await start(texts);
    keepText.textContent = words.keepLook;
    screenType = (await call("getPreferTemplateScreenType")) ?? 2;
    document.documentElement.style.setProperty("--height", shapeOf(screenType));
    fillRow(tabs, ["slides", "sets", "layouts", "recent"].map(value => ({ value, text: words[value] })), tab, showTab);
    call("webLoadFinish");
    call("showView");
    onEscape(() => call("finishCommand"));
    if ((await call("enableNewSlide")) === false) {
        list.replaceChildren(element("p", {}, words.notEditable));
        return show("list");
    }
    await showTab(tab);
}
