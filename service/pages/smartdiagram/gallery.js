// Diagrams for the selected text, in the popup of a button. The one that is pointed at stands on the slide as a preview;
// a click keeps it.

import { call, callLater, log, on, parse, post, show, start } from "../common/page.js";
import { addStates, element, mark, onEscape, tile } from "../common/parts.js";
import { fillStructures, structureTexts } from "./structures.js";

const texts = {
    en: {
        ...structureTexts.en,
        loading: "Reading your text…",
        emptyTitle: "No diagram fits this text",
        emptyHint: "A list with two or more points works best.",
        more: "More diagrams…",
        failedApply: "The diagram didn't arrive. Your slide is as it was.",
    },
    zh: {
        ...structureTexts.zh,
        loading: "正在分析文本…",
        emptyTitle: "没有适合此文本的图示",
        emptyHint: "包含两个以上要点的列表效果最佳。",
        more: "更多图示…",
        failedApply: "图示获取失败，幻灯片保持原样。",
    },
};

const matchPath = "/proxy/quibo-beautify/diagram/v1/match/diag/by_cat_name";
const previewDelay = 150; // a pointer that only passes over a tile shows nothing

const tabs = element("div", { className: "tabs", hidden: true });
const list = element("main", { id: "diagrams", className: "content tiles", hidden: true });
const message = element("p", { id: "message" });
const more = element("button", { id: "more" });
list.setAttribute("role", "listbox");
message.setAttribute("role", "status");
document.body.className = "gallery";
document.body.append(tabs, list, element("footer", {}, message, more));

let words = texts.en;
let designs = [];
let previewed = null; // the tile whose diagram is on the slide, or on its way there
let timer = 0;
let busy = false;

const argumentsFor = design => ({
    templateInfo: design,
    templateScreenType: 2,
    zoneIdx: 1,
    pageSource: 309,
    infoCollect: { resource_id: design.sid, module_name: "resource_list" },
});

window.diagramPreviewed = text => {
    const { result } = parse(text);
    log("preview", { result });
    if (!result && !busy && previewed)
        leaveOut(previewed);
};

// It has no room for these words.
function leaveOut(button) {
    endPreview();
    designs = designs.filter(design => design !== button.design);
    button.remove();
    if (list.childElementCount)
        return;
    if (designs.length)
        showStructure(fillStructures(tabs, designs, words, showStructure));
    else
        show("empty");
}

function previewSoon(design, button) {
    clearTimeout(timer);
    if (busy || previewed === button)
        return;
    timer = setTimeout(() => {
        previewed = button;
        call("beginOpPreview", { ...argumentsFor(design), callback: "diagramPreviewed" });
    }, previewDelay);
}

async function endPreview() {
    clearTimeout(timer);
    if (!previewed)
        return;
    previewed = null;
    await call("endOpPreview");
}

async function apply(design, button) {
    if (busy)
        return;
    busy = true;
    clearTimeout(timer);
    mark(list, button);
    list.setAttribute("aria-busy", "true");
    if (previewed !== button)
        await endPreview();
    const answer = await call("changeDiagramStyle", argumentsFor(design));
    if (answer?.result !== "ok")
        fail();
}

function fail() {
    if (!busy)
        return;
    busy = false;
    previewed = null;
    list.removeAttribute("aria-busy");
    message.className = "problem";
    message.textContent = words.failedApply;
}

function tileOf(design) {
    const button = tile({ picture: design.thumbUrl, className: "diagram" });
    button.design = design;
    button.setAttribute("aria-label", words[design.structure] ?? design.structure);
    button.addEventListener("mouseenter", () => previewSoon(design, button));
    button.addEventListener("focus", () => button.matches(":focus-visible") && previewSoon(design, button));
    for (const leaving of ["mouseleave", "blur"])
        button.addEventListener(leaving, () => busy || endPreview());
    button.addEventListener("click", () => apply(design, button));
    return button;
}

function showStructure(structure) {
    list.replaceChildren(...designs.filter(design => design.structure === structure).map(tileOf));
    list.scrollTop = 0;
}

async function load() {
    show("loading");
    try {
        const { canChangeTextToDiagram } = (await call("canChangeTextToDiagram")) ?? {};
        const info = canChangeTextToDiagram ? await callLater("getSplitTextDiagramInfo") : null;
        const zones = await call("getZoneInfos");
        if (info?.status === "timeout")
            throw new TypeError("no answer");
        if (info?.status !== "ok" || !zones?.zoneInfos?.length) {
            show("empty");
            return;
        }
        const { left, top, width, height } = zones.zoneInfos[0];
        const answer = await post(matchPath, {
            diagramInfo: info.data,
            area: { left, top, width, height },
            slideSize: zones.slideSize,
            theme: zones.theme, // letters of some fonts need more room
            limit: 30,
        });
        designs = answer.fetchResults;
        if (!designs.length) {
            show("empty");
            return;
        }
        showStructure(fillStructures(tabs, designs, words, showStructure));
        show("diagrams");
    } catch (error) {
        log("error", error.message);
        show(error instanceof TypeError ? "offline" : "empty");
    }
}

more.addEventListener("click", async () => {
    await endPreview();
    call("navigateOnNewWidget", {
        url: location.href.replace(/#.*/, "#/popup"),
        width: 880,
        height: 620,
        bModal: true,
        closeBtn: true,
    });
});
on("applyTemplateFinished", answer => answer.result || fail());
on("downloadTemplateFailed", fail);
on("downloadFailedWithMessage", answer => answer.result !== "ok" && fail());
onEscape(() => call("closeWindow"));

addStates(list, load);
start(texts).then(table => {
    words = table;
    more.textContent = words.more;
    call("webLoadFinish");
    call("showView");
    load();
});
