// Other styles for a diagram, as the slide would look with them, and other numbers of items.

import { call, on, post } from "../common/page.js";
import { element, fillRow, mark, showProgress, tile } from "../common/parts.js";
import { forgetPreviews, pausePreviews, preview, resumePreviews, showIn } from "../newslide/previews.js";
import { nextEvent, tellEvents } from "./frame.js";

export const styleTexts = {
    en: {
        styles: "Style",
        items: "Number of items",
        changing: "Changing the diagram…",
        notChanged: "This didn't work. Your diagram is as it was.",
        offlineTitle: "The diagrams can't be reached",
        names: {
            orbit: "Orbit", stairs: "Stairs", cards: "Cards", arrows: "Arrows", timeline: "Timeline", cycle: "Cycle",
            pyramid: "Pyramid", rows: "Rows", honeycomb: "Honeycomb", bands: "Bands", numbered: "Columns", boxes: "Boxes",
        },
    },
    zh: {
        styles: "样式",
        items: "项目数量",
        changing: "正在更改图示…",
        notChanged: "操作未成功，图示保持原样。",
        offlineTitle: "无法获取图示",
        names: {
            orbit: "环绕", stairs: "阶梯", cards: "卡片", arrows: "箭头", timeline: "时间轴", cycle: "循环",
            pyramid: "金字塔", rows: "横条", honeycomb: "蜂巢", bands: "色带", numbered: "编号栏", boxes: "方框",
        },
    },
};

const ends = ["applyTemplateFinished", "downloadTemplateFailed", "downloadFailedWithMessage"];
tellEvents(...ends);
on("updateDownloadPercent", answer => {
    const bar = document.getElementById("progress");
    if (!bar.hidden)
        showProgress(bar, answer.result);
});

async function change(frame, { pageSource, diagram, screen, changed }) {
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
        await changed();
}

// `info` is the diagram as the application tells of it, `count` the number of its items. Of the catalogue only diagrams
// with this letter are offered; without one all. `showsSamples`: the slide can't be shown with them beforehand.
export async function styleChoices(frame, { info, count, countSource, styleSource, letter = "", showsSamples = false, changed }) {
    forgetPreviews();
    const screen = (await call("getPreferTemplateScreenType")) ?? 2;
    document.documentElement.style.setProperty("--height", screen === 1 ? "75%" : "56.25%");
    const answer = await post("/proxy/zqsuitmb/quibo/v1/diagram/list", { screen: screen === 1 ? "4:3" : "16:9" });
    const diagrams = answer.diagrams.filter(diagram => !letter || diagram.templateInfo.unitType === letter);
    const isSameStyle = diagram => diagram.templateInfo.tdx === String(info.tdx);
    const take = (pageSource, diagram) => change(frame, { pageSource, diagram, screen, changed });

    const styles = element("div", { className: "tiles" });
    styles.setAttribute("role", "listbox");
    for (const diagram of diagrams.filter(other => other.items === count)) {
        const made = tile({ name: frame.words.names[diagram.style] ?? diagram.style, className: "offer" });
        made.onclick = () => take(styleSource, diagram);
        styles.append(made);
        if (isSameStyle(diagram))
            mark(styles, made);
        if (showsSamples) {
            showIn(made, diagram.thumbUrl);
            continue;
        }
        preview({ pageSource: styleSource, templateInfo: diagram.templateInfo }, screen === 1 ? 360 : 270, address => {
            if (address)
                return showIn(made, address);
            made.remove(); // no place for something of the user's
            styles.parentElement.hidden = !styles.childElementCount;
        });
    }

    const counts = element("div", { className: "choices" });
    const offered = diagrams.filter(isSameStyle).sort((a, b) => a.items - b.items);
    fillRow(counts, offered.map(({ items }) => ({ value: items, text: items })), count,
        items => take(countSource, offered.find(diagram => diagram.items === items)));
    const parts = [frame.section(frame.words.styles, styles)];
    if (offered.length > 1)
        parts.unshift(frame.section(frame.words.items, counts));
    return parts;
}
