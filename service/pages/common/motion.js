// Tiles that show how an animation moves, while the pointer or the focus is on them. Pages that use them take motion.css.

import { element } from "./parts.js";

const letters = text => [...text].map(letter => element("i", {}, letter));
const blocks = count => Array.from({ length: count }, () => element("i"));

const scenes = {
    lines: () => blocks(3),
    title: () => letters("Title"),
    number: () => letters("125"),
    pictures: () => blocks(2),
    blocks: () => blocks(3),
};

const sceneOf = motion =>
    motion.startsWith("lines") || motion === "card" || motion === "mark" ? "lines"
        : ["echo", "letters", "pen"].includes(motion) ? "title"
        : ["count", "countdown"].includes(motion) ? "number"
        : motion === "swap" ? "pictures"
        : "blocks";

// `motion` and `group` as the service names them. `note`: what the user should know before he takes it.
export function motionTile({ motion, group, name, note = "" }) {
    const scene = sceneOf(motion);
    const stage = element("div", { className: `picture stage ${scene}` }, ...scenes[scene]());
    [...stage.children].forEach((part, i) => part.style.setProperty("--i", i));
    const made = element("button", { className: "tile motion", title: note || name }, stage,
        element("div", { className: "name" }, name));
    made.dataset.motion = motion;
    made.dataset.order = group === "steps" ? "steps" : "together";
    made.setAttribute("role", "option");
    made.setAttribute("aria-selected", "false");
    if (note)
        made.append(element("div", { className: "note" }, note));
    return made;
}

// The tile for no animation at all.
export function plainTile(name) {
    const made = motionTile({ motion: "none", group: "", name });
    made.classList.add("plain");
    return made;
}
