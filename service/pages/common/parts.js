// The parts that pages are made of: states, tiles, tabs, progress, and the keys that move among them.

import { showPicture } from "./page.js";

// element("p", { className: "hint" }, "Text")
export function element(tag, properties = {}, ...children) {
    const made = Object.assign(document.createElement(tag), properties);
    made.append(...children);
    return made;
}

function text(tag, key) {
    const made = element(tag);
    made.dataset.text = key;
    return made;
}

// Puts the states "loading", "empty", "offline" and "failed" before the content, for `show`. Call it before `start`,
// which fills in the texts "loading", "emptyTitle", "emptyHint", "offlineTitle" and so on.
export function addStates(content, retry) {
    const state = (id, ...children) => {
        const made = element("section", { id, className: "state", hidden: id !== "loading" }, ...children);
        made.setAttribute("role", "status");
        content.before(made);
    };
    const words = id => [text("strong", `${id}Title`), text("span", `${id}Hint`)];
    const button = () => Object.assign(text("button", "retry"), { className: "retry", onclick: () => retry() });
    state("loading", element("div", { className: "spinner" }), text("span", "loading"));
    state("empty", ...words("empty"));
    state("offline", ...words("offline"), button());
    state("failed", ...words("failed"), button());
}

// A picture to choose, with its name below it. The picture may come later: showPicture(tile.querySelector("img"), …).
export function tile({ picture, name, className = "" }) {
    const image = element("img", { alt: "" });
    const made = element("button", { className: `tile ${className}` }, element("div", { className: "picture" }, image));
    made.setAttribute("role", "option");
    made.setAttribute("aria-selected", "false");
    if (picture)
        showPicture(image, picture);
    if (name)
        made.append(element("div", { className: "name", title: name }, name));
    return made;
}

// Marks one child of a list as the chosen one; null marks none.
export function mark(list, chosen) {
    for (const child of list.children)
        child.setAttribute(child.getAttribute("role") === "radio" ? "aria-checked" : "aria-selected", child === chosen);
}

// Fills a row of class "tabs" or "choices" from [{ value, text }]. Each button has its value as data-value.
export function fillRow(row, entries, current, choose) {
    const isTabs = row.classList.contains("tabs");
    row.setAttribute("role", isTabs ? "tablist" : "radiogroup");
    const buttons = entries.map(entry => {
        const button = element("button", {}, entry.text);
        button.dataset.value = entry.value;
        button.setAttribute("role", isTabs ? "tab" : "radio");
        button.addEventListener("click", () => {
            mark(row, button);
            choose(entry.value);
        });
        return button;
    });
    row.replaceChildren(...buttons);
    mark(row, buttons[entries.findIndex(entry => entry.value === current)]);
}

// An element of class "progress": a percentage, undefined while none is known, null hides it.
export function showProgress(bar, percent) {
    bar.hidden = percent === null;
    bar.setAttribute("role", "progressbar");
    bar.style.setProperty("--percent", `${percent ?? 0}%`);
    if (typeof percent === "number")
        bar.setAttribute("aria-valuenow", percent);
    else
        bar.removeAttribute("aria-valuenow");
}

export function onEscape(listener) {
    document.addEventListener("keydown", event => event.key === "Escape" && listener());
}

// Arrows, Home and End move among the buttons of every list of tiles, tabs or choices.
document.addEventListener("keydown", event => {
    const list = event.target.closest?.("[role=listbox], [role=tablist], [role=radiogroup]");
    if (!list)
        return;
    const buttons = [...list.querySelectorAll("button:enabled")].filter(button => button.offsetParent);
    const at = buttons.indexOf(event.target);
    const columns = buttons.filter(button => button.offsetTop === buttons[0].offsetTop).length;
    const rows = buttons.filter(button => button.offsetLeft === buttons[0].offsetLeft).length;
    const [across, down] = getComputedStyle(list).gridAutoFlow === "column" ? [rows, 1] : [1, columns];
    const next = buttons[{
        ArrowLeft: at - across,
        ArrowRight: at + across,
        ArrowUp: at - down,
        ArrowDown: at + down,
        Home: 0,
        End: buttons.length - 1,
    }[event.key]];
    if (!next)
        return;
    event.preventDefault();
    next.focus();
});
