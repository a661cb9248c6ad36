"""An SVG in the pixels of a 1280 x 720 window, and the arena camera's projection onto it."""

import math

# As in content/templates/match/board/arena.json.
CAMERA = (0, 10.587, -8.2715)
PITCH = math.radians(52)
FOCAL_LENGTH = 360 / math.tan(math.radians(15))

# The picture reaches beyond the usual window, for wider and taller ones.
LEFT, TOP, WIDTH, HEIGHT = -240, -160, 1760, 1040
RIGHT, BOTTOM = LEFT + WIDTH, TOP + HEIGHT

INK = "#1d1233"
GOLD, LIGHT_GOLD, DARK_GOLD = "#f2c15e", "#ffe3a0", "#b9822a"


def project(x, z, y=0.0):
    up, forward = y - CAMERA[1], z - CAMERA[2]
    depth = forward * math.cos(PITCH) - up * math.sin(PITCH)
    height = forward * math.sin(PITCH) + up * math.cos(PITCH)
    return 640 + FOCAL_LENGTH * x / depth, 360 - FOCAL_LENGTH * height / depth


def scale_at(z):
    """How large a thing that stands there looks; 1 in the middle of the board."""
    return (project(1, z)[0] - 640) / 100


def mix(first, second, share):
    channels = [(int(first[i:i + 2], 16), int(second[i:i + 2], 16)) for i in (1, 3, 5)]
    return "#" + "".join(f"{round(a + (b - a) * share):02x}" for a, b in channels)


def number(value):
    return f"{round(value, 1):g}"


def pair(point):
    return f"{number(point[0])} {number(point[1])}"


def line(points):
    return "M" + "L".join(map(pair, points))


def polygon(points):
    return line(points) + "Z"


def ground(points, y=0.0):
    return [project(x, z, y) for x, z in points]


def arc(x, z, radius, start, end, steps):
    angles = (math.radians(start + (end - start) * i / steps) for i in range(steps + 1))
    return [(x + radius * math.cos(angle), z + radius * math.sin(angle)) for angle in angles]


def rounded(x0, z0, x1, z1, radius, steps=5):
    """The outline of a rectangle on the ground."""
    x0, x1 = sorted((x0, x1))
    centres = [(x1 - radius, z1 - radius), (x0 + radius, z1 - radius), (x0 + radius, z0 + radius), (x1 - radius, z0 + radius)]
    return [point for i, (x, z) in enumerate(centres) for point in arc(x, z, radius, 90 * i, 90 * i + 90, steps)]


def attributes(values):
    texts = {name: f"{round(value, 2):g}" if isinstance(value, float) else value for name, value in values.items()}
    return "".join(f' {name.replace("_", "-")}="{text}"' for name, text in texts.items())


class Drawing:
    """Collects the elements of one picture. Keyword arguments are SVG attributes, with _ for -."""

    def __init__(self):
        self.definitions = {}
        self.elements = []

    def add(self, tag, **values):
        self.elements.append(f"<{tag}{attributes(values)}/>")

    def fill(self, path, colour, **values):
        self.add("path", d=path, fill=colour, **values)

    def stroke(self, path, colour, width, **values):
        self.add("path", d=path, fill="none", stroke=colour, stroke_width=width, **values)

    def outlined(self, path, colour, width=2):
        self.fill(path, colour, stroke=INK, stroke_width=width)

    def circle(self, x, y, radius, colour, **values):
        self.add("circle", cx=number(x), cy=number(y), r=number(radius), fill=colour, **values)

    def disc(self, x, z, radius, colour, **values):
        """A circle on the ground."""
        (_, far), (_, near), (centre, _) = project(x, z + radius), project(x, z - radius), project(x, z)
        self.add("ellipse", cx=number(centre), cy=number((far + near) / 2), rx=number(radius * scale_at(z) * 100),
                 ry=number((near - far) / 2), fill=colour, **values)

    def glow(self, x, y, radius, colour, strength, flatten=1.0):
        falloff = ((0, 1), (0.35, 0.45), (0.7, 0.11), (1, 0))
        stops = "".join(f'<stop offset="{at}" stop-color="{colour}" stop-opacity="{share * strength:.2f}"/>' for at, share in falloff)
        self.add("ellipse", cx=number(x), cy=number(y), rx=number(radius), ry=number(radius * flatten),
                 fill=self.define("radialGradient", "", stops))

    def gradient(self, stops):
        """A fill that runs downwards through (y, colour) or (y, colour, opacity)."""
        top, bottom = stops[0][0], stops[-1][0]
        body = "".join(f'<stop offset="{(y - top) / (bottom - top):.3f}" stop-color="{colour}"'
                       + (f' stop-opacity="{rest[0]}"/>' if rest else "/>") for y, colour, *rest in stops)
        return self.define("linearGradient", f' gradientUnits="userSpaceOnUse" x2="0" y1="{top:.0f}" y2="{bottom:.0f}"', body)

    def define(self, tag, values, body):
        return f"url(#{self.definitions.setdefault((tag, values, body), f'd{len(self.definitions)}')})"

    def group(self, **values):
        self.elements.append(f"<g{attributes(values)}>")
        return self

    def placed(self, x, y, scale=1.0, turn=0, mirror=1):
        return self.group(transform=f"translate({pair((x, y))}) rotate({turn:.1f}) scale({scale * mirror:.2f} {scale:.2f})")

    def clipped(self, path):
        return self.group(clip_path=self.define("clipPath", "", f'<path d="{path}"/>'))

    def __enter__(self):
        return self

    def __exit__(self, *error):
        self.elements.append("</g>")

    def text(self):
        definitions = [f'<{tag} id="{name}"{values}>{body}</{tag}>' for (tag, values, body), name in self.definitions.items()]
        return "\n".join([
            f'<svg xmlns="http://www.w3.org/2000/svg" width="{WIDTH}" height="{HEIGHT}" viewBox="{LEFT} {TOP} {WIDTH} {HEIGHT}"'
            ' stroke-linecap="round" stroke-linejoin="round">',
            "<!-- Made by scripts/arenas/make_arenas.py. -->", "<defs>", *definitions, "</defs>", *self.elements, "</svg>\n"])
