"""Writes content XML the way it would be written by hand."""
import os

WIDTH = 120
NOTICE = "<!-- Made by art/templates: change it there. -->"


def text(value):
    if isinstance(value, bool):
        return "true" if value else "false"
    if isinstance(value, (tuple, list)):
        return ",".join(text(part) for part in value)
    return f"{round(value, 2) + 0:g}" if isinstance(value, float) else str(value)


class Element:
    """Children may be nested lists, and None for one that is left out. `from_` is written as `from`."""

    def __init__(self, tag, *children, **attributes):
        self.tag, self.children = tag, list(flatten(children))
        self.attributes = {key.rstrip("_"): value for key, value in attributes.items() if value is not None}

    def lines(self, indent=""):
        lines = [f"{indent}<{self.tag}"]
        for key, value in self.attributes.items():
            pair = f' {key}="{text(value)}"'
            if len(lines[-1]) + len(pair) + 3 > WIDTH:
                lines.append(indent + " " * (len(self.tag) + 1))
            lines[-1] += pair
        lines[-1] += ">" if self.children else " />"
        for child in self.children:
            lines += child.lines(indent + "  ")
        return lines + ([f"{indent}</{self.tag}>"] if self.children else [])


def flatten(items):
    for item in items:
        if isinstance(item, Element):
            yield item
        elif item:
            yield from flatten(item)


def component(kind, *children, **members):
    return Element("Component", *children, type=kind, **members)


def write(content, path, root):
    """Returns the path, by which other content refers to the file."""
    file = os.path.join(content, path)
    os.makedirs(os.path.dirname(file), exist_ok=True)
    with open(file, "w") as out:
        out.write("\n".join([NOTICE, *root.lines()]) + "\n")
    return path
