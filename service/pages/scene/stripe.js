// A diagram of items side by side, in three tabs: how its items are animated, their colours, its style and their number.

import { call, post } from "../common/page.js";
import { motionTile, plainTile } from "../common/motion.js";
import { element, fillRow, mark, tile } from "../common/parts.js";
import { forgetPreviews } from "../newslide/previews.js";
import { colorSwatches, colorTexts } from "./colors.js";
import { attempt, nextEvent, tellEvents } from "./frame.js";
import { styleChoices, styleTexts } from "./styles.js";

export const texts = {
    en: {
        ...colorTexts.en,
        ...styleTexts.en,
        title: "Edit these items",
        animation: "Animation",
        look: "Style and items",
        enter: "Bring in",
        highlight: "Highlight",
        onlySelected: "Only the selected items",
        highlightColor: "Highlight color",
        none: "None",
        noneHint: "“None” removes all animations of this slide.",
        onlyInShow: "Plays in the slide show",
        examples: "See examples",
        applying: "Animating…",
        animated: "Done. Each click of the slide show goes on with the next item.",
        cleaned: "This slide has no animations now.",
        notDone: "This didn't work here. Your slide is as it was.",
        schemes: "Color schemes",
        schemesHint: "A scheme changes the colors of this whole slide, and of no other.",
        tints: "Colors of the items",
        tintNames: ["One color", "One for each", "One stressed"],
        colored: "Done. One undo takes it back.",
        noLooks: "The entries of a table of contents keep their style.",
    },
    zh: {
        ...colorTexts.zh,
        ...styleTexts.zh,
        title: "编辑并列项",
        animation: "动画",
        look: "样式与数量",
        enter: "逐项出现",
        highlight: "突出显示",
        onlySelected: "仅所选项目",
        highlightColor: "突出颜色",
        none: "无",
        noneHint: "选择“无”将删除此幻灯片的所有动画。",
        onlyInShow: "仅在放映时播放",
        examples: "查看示例",
        applying: "正在添加动画…",
        animated: "已完成。放映时每次单击播放下一项。",
        cleaned: "此幻灯片已没有动画。",
        notDone: "操作未成功，幻灯片保持原样。",
        schemes: "配色方案",
        schemesHint: "配色方案会更改整张幻灯片的颜色，不影响其他幻灯片。",
        tints: "项目颜色",
        tintNames: ["单色", "每项一色", "突出第二项"],
        colored: "已完成。撤销一次即可恢复。",
        noLooks: "目录条目的样式不可更改。",
    },
};

const countOfBar = 303;
const styleOfBar = 304;
const withColor = ["3110632", "3110626", "3110630"]; // animations whose colour can be chosen
const ends = ["afterApplyOnlineSlide", "downloadTemplateFailed", "downloadFailedWithMessage"];
tellEvents("afterApplyOnlineSlide");

let tab = "animation";
let onlySelected = false;
let diagram = {}; // what the application says of it
let theme = []; // the slide's twelve colours

const accents = colors => colors.slice(4, 10);

async function read() {
    diagram = (await call("getAnimationInfo")) ?? {};
    diagram.usesAccents = Boolean(await call("usedAccentColor"));
    theme = (await call("getCurrentThemeColor")) ?? [];
}

async function showSlide(frame) {
    const width = 640;
    const data = await call("getSlideThumb", { width, height: Math.round(width * (diagram.heightToWidth || 9 / 16)) });
    const picture = frame.content.querySelector(".current");
    if (picture && data)
        picture.src = `data:image/png;base64,${data}`;
}

// One edit at a time. `work` answers whether it succeeded.
async function run(frame, text, work) {
    if (frame.busy)
        return;
    frame.setBusy(true);
    const ok = await work();
    frame.setBusy(false);
    frame.say(ok ? text : frame.words.notDone, !ok);
    await renew(frame);
}

// --- animation ---

function apply(frame, animation) {
    const templateInfo = { tid: animation.tid, narrExt: animation.narrExt };
    return run(frame, frame.words.animated, async () => {
        frame.say(frame.words.applying);
        const end = nextEvent(...ends);
        const begun = await call(onlySelected ? "applySmartAnim" : "applyStripeEnum", { templateInfo });
        if (begun && begun.is_ok === false)
            return false;
        const { name, data } = await end;
        return name === "afterApplyOnlineSlide" && data === true;
    });
}

async function animationTab(frame) {
    const { words } = frame;
    const hasSelection = Boolean((await call("getSelectedObject"))?.exist);
    onlySelected = onlySelected && hasSelection;
    const { bHasSerialNumDec, bHasItemBackGround, isRealStripeEnum, currentAnimationId } = diagram;
    const { animations, demos } = await post("/beautify/scene/v1/animations", {
        modelType: "stripeEnum", bHasSerialNumDec, bHasItemBackGround, isRealStripeEnum, selected: onlySelected,
    });
    const language = document.documentElement.lang === "zh" ? "zh" : "en";
    const parts = ["enter", "highlight"].map(group => {
        const list = element("div", { className: "tiles" });
        list.setAttribute("role", "listbox");
        list.id = group;
        for (const animation of animations.filter(one => one.group === group)) {
            const made = motionTile({
                ...animation, group: "steps", name: animation.names[language], note: animation.onlyInShow ? words.onlyInShow : "",
            });
            made.dataset.id = animation.tid;
            made.onclick = () => apply(frame, animation);
            list.append(made);
        }
        mark(list, [...list.children].find(made => made.dataset.id === currentAnimationId));
        return frame.section(words[group], list);
    });

    if (withColor.includes(currentAnimationId)) {
        const colors = element("div", { className: "dots", id: "colors" });
        colors.setAttribute("role", "radiogroup");
        for (const color of accents(theme)) {
            const dot = element("button", { title: color });
            dot.style.background = color;
            dot.setAttribute("role", "radio");
            dot.setAttribute("aria-label", color);
            dot.onclick = () => run(frame, words.colored, async () =>
                (await call("adjustStripeEnumColor", { stripeColor: color.replace("#", "") }))?.is_ok);
            colors.append(dot);
        }
        const used = `#${diagram.stripeEnumColor.replace("#", "") || accents(theme)[0]?.slice(1)}`.toLowerCase();
        mark(colors, [...colors.children].find(dot => dot.title.toLowerCase() === used));
        parts.unshift(frame.section(words.highlightColor, colors));
    }
    if (hasSelection) {
        const box = element("input", { type: "checkbox", checked: onlySelected, id: "onlySelected" });
        box.onchange = () => {
            onlySelected = box.checked;
            renew(frame);
        };
        parts.unshift(element("label", { className: "check" }, box, words.onlySelected));
    }

    const none = plainTile(words.none);
    none.onclick = () => run(frame, words.cleaned, () => call("clearSmartAnim"));
    const off = element("div", { className: "tiles" }, none);
    off.setAttribute("role", "listbox");
    mark(off, currentAnimationId ? null : none);
    parts.push(element("section", { className: "part" }, element("p", {}, words.noneHint), off));

    const demo = demos?.[language];
    if (demo)
        frame.showActions({
            text: words.examples,
            run: () => call("insertDemoSlides", { templateUrl: demo.url, md5: demo.md5 }),
        });
    return parts;
}

// --- colours ---

const setColors = (frame, colors, textTint) => run(frame, frame.words.colored, async () =>
    (await call("setColorScheme", { colors, textTint }))?.is_ok);

// Three bars as the items would be.
function tintTile(name, colors) {
    const made = tile({ name, className: "tint" });
    const bars = element("div", { className: "bars" }, ...colors.map(color => {
        const bar = element("i");
        bar.style.background = color;
        return bar;
    }));
    made.querySelector(".picture").replaceChildren(bars);
    return made;
}

async function colorTab(frame) {
    const { words } = frame;
    const lists = await Promise.all(["local", "custom"].map(colorSchemeType => call("getSystemColorScheme", { colorSchemeType })));
    const schemes = [{ name: words.themeColors, colors: theme }, ...lists.flatMap(list => list?.data ?? [])]
        .filter(({ colors }) => colors.length === 12)
        .filter((one, at, all) => all.findIndex(other => String(other.colors) === String(one.colors)) === at);
    const swatches = await colorSwatches(frame, {
        list: [{ list: schemes.map(({ name, colors }, at) => ({ id: String(at), name, colors: accents(colors) })) }],
        used: "0",
        choose: id => setColors(frame, schemes[Number(id)].colors, diagram.textTint || 1),
    });
    const parts = [frame.section(words.schemes, element("p", {}, words.schemesHint), swatches)];
    if (diagram.usesAccents || diagram.itemCount < 1)
        return parts;

    const [one, two, three] = accents(theme);
    const looks = [[one, one, one], [one, two, three], ["var(--line)", one, "var(--line)"]];
    const fewest = [1, 3, 2];
    const tints = element("div", { className: "tiles", id: "tints" });
    tints.setAttribute("role", "listbox");
    looks.forEach((colors, at) => {
        if (diagram.itemCount < fewest[at])
            return;
        const made = tintTile(words.tintNames[at], colors);
        made.dataset.tint = at + 1;
        made.onclick = () => setColors(frame, theme, at + 1);
        tints.append(made);
    });
    mark(tints, [...tints.children].find(made => Number(made.dataset.tint) === diagram.textTint));
    parts.unshift(frame.section(words.tints, tints));
    return parts;
}

// --- style and items ---

async function lookTab(frame) {
    if (!diagram.isRealStripeEnum)
        return [element("p", {}, frame.words.noLooks)];
    return styleChoices(frame, {
        info: diagram,
        count: diagram.itemCount,
        countSource: countOfBar,
        styleSource: styleOfBar,
        letter: "l",
        showsSamples: diagram.isFound,
        changed: () => renew(frame),
    });
}

const tabs = { animation: animationTab, colors: colorTab, look: lookTab };

// The last reading counts: the user may have changed the tab, or the slide, meanwhile.
let readings = 0;

export async function open(frame) {
    const mine = ++readings;
    forgetPreviews();
    await read();
    const row = element("div", { className: "tabs" });
    fillRow(row, Object.keys(tabs).map(value => ({ value, text: frame.words[value] })), tab, value => {
        if (frame.busy)
            return mark(row, row.querySelector(`[data-value="${tab}"]`));
        tab = value;
        frame.say("");
        renew(frame);
    });
    frame.showActions();
    const parts = await tabs[tab](frame);
    if (mine !== readings)
        return;
    const top = frame.content.scrollTop;
    frame.content.replaceChildren(element("img", { className: "current", alt: "" }), row, ...parts);
    frame.ready();
    frame.content.scrollTop = top;
    await showSlide(frame);
}

const renew = frame => attempt(() => open(frame));
export const refresh = frame => frame.busy || renew(frame);
