// The presentation takes the style of another one: first a page that explains it, then the progress and the result, which
// the user keeps or discards. The application chooses the file and does the work; it tells each step by a number.

import { call, on, show, start } from "/beautifypando/common/page.js";
import { element, onEscape, showProgress } from "/beautifypando/common/parts.js";

const texts = {
    en: {
        title: "Take the style of another presentation",
        explanation: "Your slides keep their content and take the colors, fonts, backgrounds and logo of the one that you choose.",
        limits: "A .pptx file of up to 50 MB. It is not changed.",
        choose: "Choose a file…",
        steps: ["Sending the presentation…", "Reading its slides…", "Finding its colors…", "Finding its fonts…",
            "Making the layouts…", "Changing your slides…"],
        finished: "Your slides have the new style. Do you want to keep it?",
        ownStyle: "Your slides have this style already: you chose the presentation that is open.",
        keep: "Keep",
        discard: "Discard",
        stop: "Stop",
        problems: {
            "-1": "That didn't work. Your slides are as they were.",
            "-2": "The file can't be opened.",
            "-3": "The file is too large. Up to 50 MB can be read.",
            "-5": "The presentation has no slides.",
            "-6": "The file can't be opened. Choose a .pptx file without a password.",
        },
    },
    zh: {
        title: "套用其他演示文稿的风格",
        explanation: "幻灯片内容保持不变，配色、字体、背景和标志取自您选择的演示文稿。",
        limits: "支持不超过 50 MB 的 .pptx 文件，原文件不会被修改。",
        choose: "选择文件…",
        steps: ["正在发送演示文稿…", "正在读取幻灯片…", "正在提取配色…", "正在提取字体…", "正在生成版式…", "正在更改您的幻灯片…"],
        finished: "幻灯片已换上新风格，是否保留？",
        ownStyle: "您选择的就是当前演示文稿，幻灯片已是此风格。",
        keep: "保留",
        discard: "放弃",
        stop: "停止",
        problems: {
            "-1": "操作未成功，幻灯片保持原样。",
            "-2": "无法打开该文件。",
            "-3": "文件过大，最多支持 50 MB。",
            "-5": "该演示文稿没有幻灯片。",
            "-6": "无法打开该文件，请选择没有密码的 .pptx 文件。",
        },
    },
};
const Finished = 6;
const CanRetry = -1;

const find = id => document.getElementById(id);
let words = texts.en;
let state = 0;
let isOwnStyle = false;

function showActions(...actions) {
    find("actions").replaceChildren(...actions.map(([id, slot, className = ""]) => {
        const onclick = () => {
            if (slot === "retry") {
                state = 0; // until the application tells more
                showStep();
            }
            call(slot);
        };
        return element("button", { id, className, onclick }, words[id]);
    }));
}

function showStep() {
    const problem = state < 0 ? words.problems[state] ?? words.problems[CanRetry] : "";
    find("process").classList.toggle("problem", Boolean(problem));
    find("step").textContent = problem || (state < Finished ? words.steps[state] : isOwnStyle ? words.ownStyle : words.finished);
    showProgress(find("progress"), problem ? null : (100 * Math.min(state + 0.5, Finished)) / Finished);
    if (state >= Finished && isOwnStyle)
        showActions(["close", "notifyFinish", "main"]);
    else if (state >= Finished)
        showActions(["discard", "cancelApply"], ["keep", "notifyFinish", "main"]);
    else if (problem)
        showActions(["close", "cancel"], ...(state === CanRetry ? [["retry", "retry", "main"]] : []));
    else
        showActions(["stop", "cancel"]);
    find("cross").hidden = state >= Finished; // nothing is kept or lost without a word
    find("actions").lastChild.focus();
}

function showProcess() {
    show("process");
    showStep();
}

on("selectFileFinish", () => {
    showProcess(); // before the window shrinks
    call("startButtonClick");
});
on("resizeFinish", async () => {
    location.hash = "#/process";
    showProcess();
    await call("webLoadFinish");
    call("startStyleClone");
});
on("updateCurrentState", async number => {
    if (Number(number) >= Finished)
        isOwnStyle = (await call("getUserInfo"))?.is_own_style === true;
    state = Number(number);
    showProcess();
});

start(texts).then(async table => {
    words = table;
    find("cross").title = words.close;
    find("cross").setAttribute("aria-label", words.close);
    find("cross").onclick = () => call("cancel");
    find("choose").onclick = () => call("selectFile");
    onEscape(() => call(state >= Finished ? "cancelApply" : "cancel"));
    if (location.hash.startsWith("#/process")) {
        showProcess();
    } else {
        show("guide");
        find("choose").focus();
        await call("getUserInfo");
    }
    call("webLoadFinish");
});
