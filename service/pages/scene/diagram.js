// A diagram of the slide: its style, the number of its items, its colours and its animation.

import { call, on, post } from "../common/page.js";
import { element, fillRow, mark, showProgress, tile } from "../common/parts.js";
import { forgetPreviews, pausePreviews, preview, resumePreviews, showIn } from "../newslide/previews.js";
import { animationTexts, animationTiles, refreshAnimations } from "./animations.js";
import { colorSwatches, colorTexts, liveColors } from "./colors.js";
import { nextEvent, tellEvents } from "./frame.js";

export const texts = {
    en: {
        ...animationTexts.en,
        ...colorTexts.en,
        title: "Edit this diagram",
        styles: "Style",
        items: "Number of items",
        animations: "Animation",
        changing: "Changing the diagram…",
        notChanged: "This didn't work. Your diagram is as it was.",
        offlineTitle: "The diagrams can't be reached",
        names: {
            orbit: "Orbit", stairs: "Stairs", cards: "Cards", arrows: "Arrows", timeline: "Timeline", cycle: "Cycle",
            pyramid: "Pyramid", rows: "Rows", honeycomb: "Honeycomb",
        },
    },
    zh: {
        ...animationTexts.zh,
        ...colorTexts.zh,
        title: "编辑图示",
        styles: "样式",
        items: "项目数量",
        animations: "动画",
        changing: "正在更改图示…",
        notChanged: "操作未成功，图示保持原样。",
        offlineTitle: "无法获取图示",
        names: {
            orbit: "环绕", stairs: "阶梯", cards: "卡片", arrows: "箭头", timeline: "时间轴", cycle: "循环",
            pyramid: "金字塔", rows: "横条", honeycomb: "蜂巢",
        },
    },
};

const countOfPage = 301;
const styleOfPage = 302;
const ends = ["applyTemplateFinished", "downloadTemplateFailed", "downloadFailedWithMessage"];

let screen = 2;

tellEvents(...ends);
on("updateDownloadPercent", answer => {
    const bar = document.getElementById("progress");
    if (!bar.hidden)
        showProgress(bar, answer.result);
});

// The application tells of a diagram as of all units: its items stand in a list below its letter.
function itemCountOf(info) {
    const diagram = Object.values(info).find(value => value?.uid && typeof value === "object");
    return diagram?.cpl?.cpls?.length ?? 0;
}

async function change(frame, pageSource, diagram) {
    if (frame.busy)
        return;
    pausePreviews();
    frame.setBusy(true);
    frame.say(frame.words.changing);
    const end = nextEvent(...ends);
    call("changeDiagramStyle", {
        pageSource,
        templateScreenType: screen,
        showDownloadWindow: false,
        templateInfo: diagram.templateInfo,
    });
    const { name, data } = await end;
    const ok = name === "applyTemplateFinished" && data.result;
    frame.setBusy(false);
    frame.say(ok ? "" : frame.words.notChanged, !ok);
    resumePreviews();
    if (ok)
        await open(frame);
}

export const refresh = refreshAnimations;

export async function open(frame) {
    forgetPreviews();
    const { words } = frame;
    screen = (await call("getPreferTemplateScreenType")) ?? 2;
    document.documentElement.style.setProperty("--height", screen === 1 ? "75%" : "56.25%");
    const info = (await call("getDiagramInfo")) ?? {};
    const count = itemCountOf(info);
    const { diagrams } = await post("/proxy/zqsuitmb/quibo/v1/diagram/list", { screen: screen === 1 ? "4:3" : "16:9" });
    const isSameStyle = diagram => diagram.templateInfo.tdx === String(info.tdx);

    const styles = element("div", { className: "tiles" });
    styles.setAttribute("role", "listbox");
    for (const diagram of diagrams.filter(other => other.items === count)) {
        const made = tile({ name: words.names[diagram.style] ?? diagram.style, className: "offer" });
        made.onclick = () => change(frame, styleOfPage, diagram);
        styles.append(made);
        if (isSameStyle(diagram))
            mark(styles, made);
        preview({ pageSource: styleOfPage, templateInfo: diagram.templateInfo }, screen === 1 ? 360 : 270,
            address => {
                if (address)
                    return showIn(made, address);
                made.remove(); // no place for something of the user's
                styles.parentElement.hidden = !styles.childElementCount;
            });
    }

    const counts = element("div", { className: "choices" });
    const offered = diagrams.filter(isSameStyle).sort((a, b) => a.items - b.items);
    fillRow(counts, offered.map(({ items }) => ({ value: items, text: items })), count,
        items => change(frame, countOfPage, offered.find(diagram => diagram.items === items)));

    const parts = [frame.section(words.styles, styles)];
    if (offered.length > 1)
        parts.unshift(frame.section(words.items, counts));
    parts.push(frame.section(words.colors, await colorSwatches(frame, liveColors)),
        frame.section(words.animations, await animationTiles(frame, "normal")));
    frame.content.replaceChildren(...parts);
    frame.ready();
}
