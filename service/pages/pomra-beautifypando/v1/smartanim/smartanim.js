// Animations for what is selected on the slide. Two forms: "#/smartanim/animlist" in a drop-down, "#/smartanim/hybridlist"
// in a pane. The application fetches the chosen one and carries it over.

import { call, on, post, show, start } from "/beautifypando/common/page.js";
import { addStates, element, mark, onEscape, showProgress } from "/beautifypando/common/parts.js";
import { motionTile } from "/beautifypando/common/motion.js";

const texts = {
    en: {
        title: "Animations for your selection",
        examples: "See examples",
        emptyTitle: "Select what is to move",
        emptyHint: "Click a text, a picture or several shapes on your slide.",
        applying: "Animating…",
        fetchingDemo: "Getting the examples…",
        applied: "Done. One undo takes it back.",
        notApplied: "This animation didn't work here. Your slide is as it was.",
        notFetched: "The animation could not be fetched. Click it to try again.",
        noDemo: "The examples could not be fetched.",
        rearranges: "Rearranges the shapes",
        onlyInShow: "Plays in the slide show",
    },
    zh: {
        title: "适合所选内容的动画",
        examples: "查看示例",
        emptyTitle: "请选择要添加动画的内容",
        emptyHint: "在幻灯片上单击文本、图片或多个形状。",
        applying: "正在添加动画…",
        fetchingDemo: "正在获取示例…",
        applied: "已完成。撤销一次即可恢复。",
        notApplied: "无法在此应用该动画，幻灯片保持原样。",
        notFetched: "无法获取该动画，请单击重试。",
        noDemo: "无法获取示例。",
        rearranges: "会重新排列形状",
        onlyInShow: "仅在放映时播放",
    },
};

const form = location.hash.endsWith("/hybridlist") ? "hybridlist" : "animlist";
const find = id => document.getElementById(id);
const list = find("animations");

let words = texts.en;
let language = "en";
let shownFor = ""; // the selection that the list fits
let demo = null;
let working = null; // the tile on its way, or the button of the examples
let reading = 0;

function say(text = "", isProblem = false) {
    find("message").textContent = text;
    find("message").classList.toggle("problem", isProblem);
}

function begin(button, text) {
    working = button;
    list.setAttribute("aria-busy", "true");
    showProgress(find("progress"), undefined);
    say(text);
}

function end(text, isProblem = false) {
    if (!working)
        return;
    working = null;
    list.setAttribute("aria-busy", "false");
    showProgress(find("progress"), null);
    say(text, isProblem);
}

function apply(tile, record) {
    if (working)
        return;
    for (const group of list.querySelectorAll(".tiles"))
        mark(group, tile);
    begin(tile, words.applying);
    call("applySmartAnim", { templateInfo: { tid: record.tid } });
}

function tileOf(record) {
    const note = record.rearranges ? words.rearranges : record.onlyInShow ? words.onlyInShow : "";
    const tile = motionTile({ ...record, name: record.names[language], note });
    tile.dataset.id = record.tid;
    tile.addEventListener("click", () => apply(tile, record));
    return tile;
}

function showAnimations({ animations, groups, demos }) {
    demo = demos?.[language] ?? null;
    find("examples").hidden = !demo;
    const names = [...new Set(animations.map(record => record.group))];
    list.replaceChildren(...names.flatMap(name => {
        const title = element("h2", { id: `group-${name}` }, groups[name]?.[language] ?? "");
        const tiles = element("div", { className: "tiles" },
            ...animations.filter(record => record.group === name).map(tileOf));
        tiles.setAttribute("role", "listbox");
        tiles.setAttribute("aria-labelledby", title.id);
        return [title, tiles];
    }));
    list.scrollTop = 0;
    show("animations");
}

// Only the newest reading counts: the user may select something else meanwhile.
async function renew() {
    if (working)
        return;
    const mine = ++reading;
    const selected = await call("getSelectedObject");
    const info = selected?.exist ? await call("getStructureInfo") : null;
    if (mine !== reading)
        return;
    const selection = info?.is_ok ? JSON.stringify(info.obj) : "";
    if (!selection) {
        shownFor = "";
        say();
        show("empty");
        return;
    }
    if (selection === shownFor)
        return;
    say();
    show("loading");
    try {
        const answer = await post("/beautify/scene/v1/animations", { modelType: "smartAnimation", ...info.obj }, 15000);
        if (mine !== reading)
            return;
        shownFor = selection;
        showAnimations(answer);
    } catch (error) {
        if (mine !== reading)
            return;
        shownFor = "";
        show(error instanceof TypeError ? "offline" : "failed");
    }
}

function opened() {
    end(""); // a page that was hidden heard nothing of it
    document.body.classList.remove("resting");
    if (form === "hybridlist")
        call("setWindowHeight", { height: -1 });
    renew();
}

on("updateDownloadPercent", answer => working && showProgress(find("progress"), Number(answer?.result ?? answer)));
on("downloadTemplateFailed", () => end(working === find("examples") ? words.noDemo : words.notFetched, true));
on("downloadFailedWithMessage", answer => answer?.result !== "ok" && end(words.notFetched, true));
on("applyTemplateFinished", answer => {
    const ok = String(answer?.is_ok ?? answer?.result) === "true";
    end(ok ? words.applied : words.notApplied, !ok);
    shownFor = "";
});

document.body.classList.add(form);
addStates(list, renew);
start(texts).then(table => {
    words = table;
    language = document.documentElement.lang === "zh" ? "zh" : "en";
    find("examples").addEventListener("click", () => {
        if (working || !demo)
            return;
        begin(find("examples"), words.fetchingDemo);
        call("insertDemoSlides", { templateUrl: demo.url, md5: demo.md5 });
        setTimeout(() => working === find("examples") && end(""), 4000);
    });
    on("notifyDisplay", opened);
    on("notifyHide", () => document.body.classList.add("resting"));
    addEventListener("focus", renew);
    document.documentElement.addEventListener("pointerenter", renew);
    onEscape(() => call("closeWindow"));
    call("webLoadFinish");
    opened();
});
