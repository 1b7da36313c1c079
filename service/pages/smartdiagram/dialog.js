// Diagrams for whatever is selected, with its own words and pictures: each click sets one on the slide, in place of the
// one before.

import { call, callLater, log, on, post, show, start } from "../common/page.js";
import { addStates, element, fillRow, mark, onEscape, showProgress, tile } from "../common/parts.js";
import { fillStructures, structureTexts } from "./structures.js";

const texts = {
    en: {
        ...structureTexts.en,
        text: "Your text as a diagram",
        picture: "Your pictures in a diagram",
        diagram: "Another look for your diagram",
        insert: "How many points do you want to show?",
        loading: "Looking for diagrams that fit…",
        emptyTitle: "No diagram fits here",
        emptyHint: "Shorter texts, or more room on the slide, will help.",
        tooManyPictures: "Fewer pictures, or more room on the slide, will help.",
        choose: "A click sets the diagram on your slide.",
        applying: "Setting it on your slide…",
        applied: "It is on your slide. Keep it, or try another one.",
        failedApply: "This diagram couldn't be set on the slide. Please choose another one.",
        done: "Done",
    },
    zh: {
        pageTitle: "智能图示",
        ...structureTexts.zh,
        text: "将文本转为图示",
        picture: "将图片转为图示",
        diagram: "更换图示样式",
        insert: "您想展示几个要点？",
        loading: "正在查找合适的图示…",
        emptyTitle: "没有合适的图示",
        emptyHint: "请缩短文字，或在幻灯片上留出更多空间。",
        tooManyPictures: "请减少图片，或在幻灯片上留出更多空间。",
        choose: "点击图示即可放入幻灯片。",
        applying: "正在放入幻灯片…",
        applied: "已放入幻灯片，可保留或尝试其他图示。",
        failedApply: "无法将此图示放入幻灯片，请选择其他图示。",
        done: "完成",
    },
};

const mostOffers = 30;

const question = element("h1");
const counts = element("div", { id: "counts", className: "choices" });
const tabs = element("div", { className: "tabs", hidden: true });
const list = element("main", { id: "diagrams", className: "content tiles", hidden: true });
const progress = element("div", { id: "progress", className: "progress", hidden: true });
const message = element("p", { id: "message" });
const cancel = element("button", { id: "cancel" });
const done = element("button", { id: "done", className: "primary" });
list.setAttribute("role", "listbox");
message.setAttribute("role", "status");
document.body.append(element("header", {}, question, counts), tabs, list, element("footer", {}, progress, message, cancel, done));

let words = texts.en;
let structure = null; // what the application has read of the selection
let items = [];
let count = 3;
let busy = null; // the tile that is on its way

function say(text, isProblem = false) {
    message.textContent = text;
    message.classList.toggle("problem", isProblem);
}

function setBusy(button) {
    busy = button;
    showProgress(progress, button ? undefined : null);
    list.setAttribute("aria-busy", String(Boolean(button)));
    button?.classList.add("applying");
}

async function apply(item, button) {
    if (busy)
        return;
    mark(list, button);
    setBusy(button);
    say(words.applying);
    const answer = await call("smartdiagram.applyDiagram", {
        item,
        source: structure.source,
        isTheme: true,
        item_count: count,
    });
    if (answer?.result !== "ok")
        finish(false);
}

function finish(ok) {
    if (!busy)
        return;
    busy.classList.remove("applying");
    setBusy(null);
    if (!ok)
        mark(list, null);
    say(ok ? words.applied : words.failedApply, !ok);
}

function showStructure(wanted) {
    list.replaceChildren(
        ...items
            .filter(item => item.structure === wanted)
            .map(item => {
                const button = tile({ picture: item.thumb_url, className: "diagram" });
                button.setAttribute("aria-label", words[item.structure] ?? item.structure);
                button.addEventListener("click", () => apply(item, button));
                return button;
            }),
    );
    list.scrollTop = 0;
}

async function match() {
    show("loading");
    try {
        const { area, slideSize, empty_diagrams: newOnes } = structure;
        const { encrypted_aes_key: token, encrypted_diagram: diagram } =
            newOnes?.find(one => one.diagram_item_cnt === count) ?? structure;
        const answer = await post("/deliver/meta/v1/rec", {
            position: "WBZTS1001",
            limit: mostOffers,
            content_size: mostOffers,
            mb_app: ["3"],
            platform: 8,
            area,
            slideSize,
            ...(diagram ? { token, encrypt_data: diagram } : { item_count: count }),
        });
        items = answer.items;
        if (!items.length) {
            show("empty");
            return;
        }
        showStructure(fillStructures(tabs, items, words, showStructure));
        say(words.choose);
        show("diagrams");
    } catch (error) {
        log("error", error.message);
        show(error instanceof TypeError ? "offline" : "empty");
    }
}

async function load() {
    show("loading");
    const { status, data } = (await callLater("smartdiagram.getStructure")) ?? {};
    if (status !== "ok") {
        show("empty");
        return;
    }
    structure = data;
    question.textContent = words[structure.source];
    document.querySelector("#empty span").textContent =
        structure.source === "picture" ? words.tooManyPictures : words.emptyHint;
    const numbers = structure.source === "insert" ? [2, 3, 4, 5, 6] : [];
    fillRow(counts, numbers.map(value => ({ value, text: value })), count, number => {
        count = number;
        match();
    });
    match();
}

on("applyTemplateFinished", answer => finish(answer.result));
done.addEventListener("click", () => call("closeWindow"));
cancel.addEventListener("click", async () => {
    await call("smartdiagram.takeBack");
    call("closeWindow");
});
onEscape(() => cancel.click());

addStates(list, load);
start(texts).then(table => {
    words = table;
    cancel.textContent = words.cancel;
    done.textContent = words.done;
    call("webLoadFinish");
    call("showView");
    load();
});
