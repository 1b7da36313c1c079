// Colour schemes to choose from, as the application lists them. Pages that show a scheme on the slide give `hover`.

import { element, mark } from "../common/parts.js";

export function swatches(groups, current, { choose, hover, leave }) {
    const list = element("div", { className: "swatches" });
    list.setAttribute("role", "radiogroup");
    for (const { colors, id } of groups.flatMap(group => group.list)) {
        const button = element("button", {}, ...colors.map(color => {
            const part = element("i");
            part.style.background = color;
            return part;
        }));
        button.dataset.id = id;
        button.title = colors.join(" ");
        button.setAttribute("aria-label", button.title);
        button.setAttribute("role", "radio");
        button.setAttribute("aria-checked", String(id === current));
        button.onclick = () => {
            mark(list, button);
            choose(id);
        };
        if (hover)
            button.onpointerenter = () => hover(id);
        list.append(button);
    }
    if (leave)
        list.onpointerleave = () => leave();
    return list;
}
