// Other styles of a diagram, or other numbers of its items, with the user's own words. A click changes the diagram; the
// page stays open for the next one.

import { call, log, on, post, show, start } from "../common/page.js";
import { addStates, element, mark, tile } from "../common/parts.js";
import { applying, beginApplying, followApplying, message, progress, say, setApplying } from "./applying.js";
import { forgetPreviews, preview, showIn, useStyles } from "./previews.js";

const texts = {
    en: {
        styleHint: "The same words as another kind of diagram",
        itemsHint: "The same diagram with more or fewer items",
        loading: "Fetching the diagrams…",
        emptyTitle: "There is nothing to choose",
        emptyHint: "No other diagram has a place for all your words.",
        noDiagram: "Select a diagram on the slide first.",
        offlineTitle: "The diagrams can't be reached",
        failed: "The diagram didn't arrive. Check your connection, then try again.",
        notChanged: "This didn't work. Your diagram is as it was.",
        items: count => `${count} items`,
        styles: {
            orbit: "Orbit", stairs: "Stairs", cards: "Cards", arrows: "Arrows", timeline: "Timeline", cycle: "Cycle",
            pyramid: "Pyramid", rows: "Rows", honeycomb: "Honeycomb", bands: "Bands", numbered: "Columns", boxes: "Boxes",
        },
    },
    zh: {
        styleHint: "用相同的文字换一种图示",
        itemsHint: "增加或减少图示中的项目",
        loading: "正在获取图示…",
        emptyTitle: "没有可选的图示",
        emptyHint: "其他图示放不下您的全部文字。",
        noDiagram: "请先选择幻灯片上的图示。",
        offlineTitle: "无法获取图示",
        failed: "图示获取失败。请检查网络连接，然后重试。",
        notChanged: "操作未成功，图示保持原样。",
        items: count => `${count} 项`,
        styles: {
            orbit: "环绕", stairs: "阶梯", cards: "卡片", arrows: "箭头", timeline: "时间轴", cycle: "循环",
            pyramid: "金字塔", rows: "横条", honeycomb: "蜂巢", bands: "色带", numbered: "编号栏", boxes: "方框",
        },
    },
};

const countSources = [303, 305];
const styleOfBar = 304;
const styleOfPane = 306;

let words = texts.en;
let pageSource = styleOfBar;
let screen = 2;

const hint = element("p", { className: "hint" });
const list = element("main", { id: "choices", className: "content tiles", hidden: true });
list.setAttribute("role", "listbox");

// The application tells of a diagram as of all units: its items stand in a list below its letter.
function itemCountOf(info) {
    for (const value of Object.values(info))
        if (value?.uid && typeof value === "object")
            return value.cpl?.cpls?.length ?? 0;
    return 0;
}

function apply(button, diagram) {
    if (applying || button.getAttribute("aria-selected") === "true")
        return;
    beginApplying(button);
    call("changeDiagramStyle", {
        pageSource,
        templateScreenType: screen,
        showDownloadWindow: false,
        templateInfo: diagram.templateInfo,
    });
}

function tileOf(diagram, isCurrent) {
    const name = countSources.includes(pageSource) ? words.items(diagram.items) : (words.styles[diagram.style] ?? diagram.style);
    const button = tile({ name, className: "offer" });
    button.setAttribute("aria-selected", String(isCurrent));
    button.addEventListener("click", () => apply(button, diagram));
    preview({ pageSource, templateInfo: diagram.templateInfo }, screen === 1 ? 360 : 270, address => {
        if (address)
            return showIn(button, address);
        button.remove(); // it has no place for something of the user's
        if (!list.childElementCount)
            show("empty");
    });
    return button;
}

async function load() {
    forgetPreviews();
    setApplying(null);
    show("loading");
    say("");
    screen = (await call("getPreferTemplateScreenType")) ?? 2;
    document.documentElement.style.setProperty("--height", screen === 1 ? "75%" : "56.25%");
    const info = (await call("getDiagramInfo")) ?? {};
    const count = itemCountOf(info);
    document.querySelector("#empty span").textContent = info.tdx ? words.emptyHint : words.noDiagram;
    const isCount = countSources.includes(pageSource);
    try {
        const wish = isCount ? { tdx: Number(info.tdx) } : { items: count };
        const answer = await post("/proxy/zqsuitmb/quibo/v1/diagram/list",
            { screen: screen === 1 ? "4:3" : "16:9", ...wish });
        const isCurrent = diagram => diagram.items === count && diagram.templateInfo.tdx === String(info.tdx);
        list.replaceChildren(...answer.diagrams.map(diagram => tileOf(diagram, isCurrent(diagram))));
        show(list.childElementCount ? "choices" : "empty");
    } catch (error) {
        log("error", error.message);
        show("offline");
    }
}

export async function open() {
    document.body.append(hint, list, element("footer", {}, progress, message));
    addStates(list, load);
    await useStyles("diagram");
    words = await start(texts);
    pageSource = Number(window.host?.properties?.pageSource) || styleOfBar;
    hint.textContent = countSources.includes(pageSource) ? words.itemsHint : words.styleHint;
    followApplying(words, (button, ok) => ok && mark(list, button));
    on("onTransactionUndo", () => applying || load());
    on("diagramChanged", () => pageSource === styleOfPane && !applying && load()); // a pane goes on to the next one
    call("webLoadFinish");
    call("showView");
    load();
}
