// Other layouts for a slide: arrangements for what stands on it, shown with the user's own words, and the deck's own
// layouts. The page stays open, so that several can be tried.

import { layoutName } from "../common/names.js";
import { call, callLater, log, on, post, show, start } from "../common/page.js";
import { addStates, element, fillRow, mark, tile } from "../common/parts.js";
import {
    applying, beginApplying, endApplying, followApplying, message, progress, say, setApplying,
} from "./applying.js";
import { forgetPreviews, preview, showIn, useStyles } from "./previews.js";

const texts = {
    en: {
        online: "For this slide",
        deck: "Layouts of this deck",
        now: "As it is now",
        addSlide: "As a new slide",
        templateLook: "Take the template's look",
        loading: "Reading the slide…",
        emptyTitle: "There is no other layout for this slide",
        emptyHint: "The layouts of this deck are at hand beside it.",
        offlineTitle: "The layouts can't be reached",
        failed: "The layout didn't arrive. Check your connection, then try again.",
        notChanged: "This didn't work. Your slide is as it was.",
    },
    zh: {
        online: "适合本页",
        deck: "本演示文稿的版式",
        now: "当前页面",
        addSlide: "作为新幻灯片",
        templateLook: "采用模板外观",
        loading: "正在读取幻灯片…",
        emptyTitle: "没有适合本页的其他版式",
        emptyHint: "可在旁边选择本演示文稿的版式。",
        offlineTitle: "无法获取版式",
        failed: "版式获取失败。请检查网络连接，然后重试。",
        notChanged: "操作未成功，幻灯片保持原样。",
    },
};

let words = texts.en;
let screen = 2;
let tab = "online";
let loads = 0;
let isComplete = false; // all offers are known
let isChanged = false; // by a layout that was chosen here; then the slide is shown though no other one is left

const tabs = element("div", { className: "tabs" });
const list = element("main", { id: "layouts", className: "content tiles", hidden: true });
list.setAttribute("role", "listbox");

function checkbox(id) {
    const box = element("input", { type: "checkbox", id });
    const label = element("label", {}, box, element("span"));
    label.lastChild.dataset.text = id;
    return { box, label };
}
const addSlide = checkbox("addSlide");
const templateLook = checkbox("templateLook");

const pictureHeight = () => (screen === 1 ? 360 : 270);

function apply(button, offer) {
    if (applying)
        return;
    beginApplying(button);
    mark(list, button);
    call(addSlide.box.checked ? "changeSimilarLayout" : "changeOnlineLayout", {
        templateScreenType: screen,
        templateInfo: offer,
        useSourceFormat: templateLook.box.checked,
        showDownloadWindow: false,
    });
}

function tileOf(offer) {
    const button = tile({ className: "offer" });
    button.dataset.design = `${offer.tid}_${offer.sdx}`; // the slide can be read in several ways
    button.addEventListener("click", () => apply(button, offer));
    const request = { templateInfo: offer, useSourceFormat: templateLook.box.checked };
    preview(request, pictureHeight(), address => {
        if (address && !list.querySelector(`.ready[data-design="${button.dataset.design}"]`))
            return showIn(button, address);
        button.remove(); // the slide can't be had so, or is there already
        if (!isChanged && !list.querySelector(".offer"))
            show("empty");
    });
    return button;
}

// Arrangements of the slide's own shapes need no template.
async function rearrangedTile(frames) {
    const picture = await call("getRearrangedPreviewThumb", { frames, width: 480, height: pictureHeight() });
    if (!picture)
        return null;
    const button = tile({ className: "offer" });
    button.addEventListener("click", async () => {
        if (applying)
            return;
        beginApplying(button);
        mark(list, button);
        endApplying(await call("rearrangeSlide", { frames, addSlide: addSlide.box.checked }));
    });
    showIn(button, picture);
    return button;
}

async function rearrangedTiles(mine) {
    const tiles = [];
    for (const frames of (await call("getRearrangements")) ?? [])
        if (mine === loads)
            tiles.push(await rearrangedTile(frames));
    return tiles.filter(Boolean);
}

async function currentSlide() {
    const button = tile({ name: words.now, className: "now" });
    button.disabled = true;
    showIn(button, await call("getCurrentSlidePreviewThumb", { width: 480, height: pictureHeight() }));
    return button;
}

// The application must know what is what on the slide before layouts can be matched.
async function loadOffers() {
    await callLater("getStructureRecognise", { origin: 1 });
    if (!(await call("canMatchLayout")))
        return [];
    const answer = await post("/proxy/easy/pandov3/match", {
        slideInfos: await call("getRelativeSlideBeautifyInfo"),
        aspectRatio: screen === 1 ? "4:3" : "16:9",
        own: !templateLook.box.checked,
    });
    return answer.fetchResults;
}

async function loadDeckLayouts() {
    const layouts = await call("getMasterLayoutThumbnails", {
        templateScreenType: screen,
        width: 480,
        height: pictureHeight(),
        isKeepPageRatio: true,
    });
    return (layouts ?? []).map(layout => {
        const button = tile({ name: layoutName(layout.name), className: "own" });
        showIn(button, `data:image/png;base64,${layout.thumb}`);
        button.addEventListener("click", () =>
            call("changeLocalLayout", { templateScreenType: screen, templateInfo: { layoutId: layout.layoutId } }));
        return button;
    });
}

function showTiles(tiles) {
    list.replaceChildren(...tiles);
    list.scrollTop = 0;
    show(tiles.length ? "layouts" : "empty");
}

async function load() {
    const mine = ++loads;
    isComplete = false;
    forgetPreviews();
    setApplying(null);
    show("loading");
    screen = (await call("getPreferTemplateScreenType")) ?? 2;
    document.documentElement.style.setProperty("--height", { 1: "75%", 3: "178%" }[screen] ?? "56.25%");
    for (const { label } of [addSlide, templateLook])
        label.hidden = tab !== "online";
    let tiles = [];
    try {
        if (tab === "online") {
            const asked = screen === 3 ? Promise.resolve([]) : loadOffers();
            asked.catch(() => {}); // it is awaited later
            const own = templateLook.box.checked ? [] : await rearrangedTiles(mine);
            if (mine === loads && own.length)
                showTiles([await currentSlide(), ...own]); // the service may take a while, or can't be reached
            const offers = await (own.length ? asked.catch(() => []) : asked);
            isComplete = mine === loads;
            if (mine === loads && own.length)
                return list.append(...offers.map(tileOf));
            if (mine === loads && (isChanged || offers.length))
                tiles = [await currentSlide(), ...offers.map(tileOf)];
        } else {
            tiles = await loadDeckLayouts();
        }
    } catch (error) {
        log("error", error.message);
        return mine === loads && show("offline");
    }
    if (mine === loads)
        showTiles(tiles);
}

// The offers are for the slide as it was when they were made, and the next choice takes the place of the last.
async function followChoice(isDone) {
    isChanged ||= isDone;
    if (!isDone || addSlide.box.checked || !isComplete)
        return load();
    const now = list.querySelector(".now");
    if (now)
        now.replaceWith(await currentSlide());
}

export async function open() {
    document.body.append(tabs, list,
        element("footer", {}, progress, addSlide.label, templateLook.label, message));
    addStates(list, load);
    await useStyles("layout");
    words = await start(texts);
    fillRow(tabs, ["online", "deck"].map(value => ({ value, text: words[value] })), tab, value => {
        tab = value;
        say("");
        load();
    });
    followApplying(words, (button, isDone) => followChoice(isDone));
    on("onTransactionUndo", () => {
        isChanged = false;
        return applying || load();
    });
    templateLook.box.addEventListener("change", load);
    addSlide.box.addEventListener("change", () => isChanged && load()); // of the slide as it is now
    call("webLoadFinish");
    call("showView");
    load();
}
