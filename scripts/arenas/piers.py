"""The two piers, with the monkeys' pads and the Plimps' track. A side is -1 for the left and 1 for the right."""

from dataclasses import dataclass
from typing import Callable

from drawing import GOLD, INK, arc, ground, line, mix, pair, polygon, project, rounded, scale_at
from scenery import LAMPLIGHT

# As in content/templates/match/board/play_field.json.
MONKEY_X, MONKEY_ZS = 1.05, [3.5 - 1.35 * i for i in range(5)]
INNER_X, OUTER_X, TRACK_ZS = 2.5, 3.8, [-1.6, 0, 1.6, 3.2]

INSIDE, OUTSIDE, NEAR, FAR = 0.24, 4.46, -2.5, 4.32
SIDE_COLOURS = {-1: "#7cc4f2", 1: "#f590b4"}


@dataclass
class Look:
    surface: Callable
    deck: str
    rim: str
    pad: str


def shades(svg, paths, base, joint):
    """Fills the pieces of a surface, in one path for each shade."""
    tones = (mix(base, INK, 0.13), mix(base, INK, 0.06), base, mix(base, "#ffd9b0", 0.05))
    for path, tone in zip(paths, tones):
        svg.fill(path, tone, stroke=joint, stroke_width=1.1)


def planks(svg, rng, side, base):
    paths, grain, nails = [""] * 4, "", ""
    rows = 20
    width = (FAR - NEAR) / rows
    for row in range(rows):
        z, x = NEAR + row * width, INSIDE - rng.uniform(0, 1.5)
        while x < OUTSIDE:
            end = x + rng.uniform(1.5, 2.6)
            paths[rng.randrange(4)] += polygon(ground([(side * x, z), (side * end, z), (side * end, z + width), (side * x, z + width)]))
            for _ in range(2):
                start, across = rng.uniform(x + 0.1, end - 0.8), z + width * rng.uniform(0.25, 0.75)
                grain += line(ground([(side * start, across), (side * (start + rng.uniform(0.3, 0.7)), across)]))
            nails += "".join(f"M{pair(project(side * (end - 0.08), z + width * share))}h.1" for share in (0.3, 0.7))
            x = end
    shades(svg, paths, base, mix(base, INK, 0.42))
    svg.stroke(grain, mix(base, INK, 0.22), 1)
    svg.stroke(nails, mix(base, INK, 0.45), 2.2)


def flagstones(svg, rng, side, base):
    paths, size = [""] * 4, 0.44
    for row in range(16):
        z, x = NEAR + row * size, INSIDE - rng.uniform(0, 0.4)
        while x < OUTSIDE:
            end = x + rng.uniform(0.42, 0.8)
            paths[rng.randrange(4)] += polygon(ground(rounded(side * (x + 0.015), z + 0.015, side * (end - 0.015), z + size - 0.015, 0.1, 2)))
            x = end
    shades(svg, paths, base, mix(base, INK, 0.22))


def slates(svg, rng, side, base):
    width, step = 0.46, 0.38
    for row in range(19):
        paths, z = [""] * 4, NEAR + row * step
        for column in range(11):
            x, low = side * (INSIDE + (column - row % 2 / 2) * width), z - rng.uniform(0, 0.04)
            left, right = x - width / 2, x + width / 2
            top_left, bend_left, tip_left, tip, tip_right, bend_right, top_right = map(pair, ground([
                (left, z + step + 0.2), (left, low + 0.2), (left, low), (x, low), (right, low), (right, low + 0.2),
                (right, z + step + 0.2)]))
            paths[rng.randrange(4)] += f"M{top_left}L{bend_left}Q{tip_left} {tip}Q{tip_right} {bend_right}L{top_right}Z"
        shades(svg, paths, base, mix(base, INK, 0.33))


def body(svg, side, look, outline):
    for x in (INSIDE + 0.25, 1.7, 3.0, OUTSIDE - 0.25):
        top, foot = project(side * x, NEAR + 0.1), project(side * x, NEAR + 0.1, -2.6)
        svg.stroke(line([top, foot]), svg.gradient([(top[1], INK, 1), (foot[1], mix(look.rim, INK, 0.6), 0)]), 22)
    svg.fill(polygon(ground(outline, -0.85)), INK, fill_opacity=0.28)
    svg.outlined(polygon(ground(outline, -0.36)), mix(look.rim, INK, 0.62), 3)
    svg.fill(polygon(ground(outline, -0.16)), mix(look.rim, INK, 0.42))


def track_side(side, offset):
    middle, radius = (INNER_X + OUTER_X) / 2, (OUTER_X - INNER_X) / 2 + offset
    points = [(middle + radius, NEAR), *arc(middle, TRACK_ZS[-1], radius, 0, 180, 16), (middle - radius, NEAR)]
    return [(side * x, z) for x, z in points]


def chevron(x, z, dx, dz, size=0.15):
    corners = [(x - (dx * 0.5 + dz) * size, z - (dz * 0.5 + dx) * size), (x + dx * size * 0.5, z + dz * size * 0.5),
               (x - (dx * 0.5 - dz) * size, z - (dz * 0.5 - dx) * size)]
    return line(ground(corners))


def track(svg, side, look):
    colour = SIDE_COLOURS[side]
    bed, edge = mix(mix(look.deck, INK, 0.5), colour, 0.16), mix(look.deck, colour, 0.5)
    svg.fill(polygon(ground(track_side(side, 0.27) + track_side(side, -0.27)[::-1])), bed, fill_opacity=0.88, stroke=edge,
             stroke_width=1.6)
    arrows = chevron(side * (INNER_X + OUTER_X) / 2, TRACK_ZS[-1] + 0.65, -side, 0)
    for z in TRACK_ZS[:-1]:
        arrows += chevron(side * OUTER_X, z + 0.8, 0, 1) + chevron(side * INNER_X, z + 0.8, 0, -1)
    svg.stroke(arrows, edge, 3)
    svg.stroke(chevron(side * INNER_X, -2.22, 0, -1), GOLD, 3, stroke_opacity=0.8)
    for x in (INNER_X, OUTER_X):
        for z in TRACK_ZS:
            is_first = x == INNER_X and z == TRACK_ZS[0]
            svg.disc(side * x, z - 0.03, 0.45, INK, fill_opacity=0.45)
            svg.disc(side * x, z, 0.42, mix(bed, INK, 0.2), stroke=GOLD if is_first else mix(edge, colour, 0.35), stroke_width=2.2)
            svg.disc(side * x, z, 0.31, mix(bed, colour, 0.07))
            with svg.placed(*project(side * x, z), scale_at(z)):
                svg.fill("M-11 7a6 5 0 0 1-1-10a9 8 0 0 1 16-3a7 6 0 0 1 8 4a5 4.6 0 0 1-1 9z", mix(bed, colour, 0.24))


def pads(svg, side, look):
    x = side * MONKEY_X
    for z in MONKEY_ZS:
        def square(half, y=0.0):
            return polygon(ground(rounded(x - half, z - half * 0.9, x + half, z + half * 0.9, half * 0.36), y))

        svg.fill(square(0.54, -0.08), INK, fill_opacity=0.6)
        svg.fill(square(0.52), look.pad, stroke=mix(look.pad, GOLD, 0.6), stroke_width=2)
        svg.stroke(square(0.42), mix(look.pad, GOLD, 0.3), 1.4, stroke_dasharray="4 5")
        with svg.placed(*project(x, z), scale_at(z)):
            stitch = mix(look.pad, GOLD, 0.15)
            svg.fill("M-9 2Q0-5 9 2Q9 14 0 14Q-8 14-9 2Z", stitch)
            svg.stroke("M-8-4L-11-11M-3-6L-4-15M3-6L4-15M8-4L11-10M-12 7L-17 2", stitch, 4.4)


def pier(svg, rng, side, look):
    outline = rounded(side * INSIDE, NEAR, side * OUTSIDE, FAR, 0.3)
    top = polygon(ground(outline))
    body(svg, side, look, outline)
    with svg.clipped(top):
        svg.fill(top, mix(look.deck, INK, 0.3))
        look.surface(svg, rng, side, look.deck)
        svg.fill(top, svg.gradient([(70, "#ff9d7a", 0.13), (260, look.deck, 0), (590, INK, 0.24)]))
        for x, z in ((OUTSIDE, FAR), (2.3, FAR)):
            svg.glow(*project(side * x, z), 210, LAMPLIGHT, 0.3, flatten=0.75)
        track(svg, side, look)
        svg.stroke(top, INK, 24, stroke_opacity=0.2)
    pads(svg, side, look)
    svg.stroke(top, INK, 12)
    svg.stroke(top, look.rim, 8)
    svg.stroke(polygon(ground(outline, 0.035)), mix(look.rim, "#ffe3a0", 0.4), 2)
    studs = [(x, NEAR + 0.5 + i * 0.83) for x in (INSIDE, OUTSIDE) for i in range(8)]
    svg.stroke("".join(f"M{pair(project(side * x, z))}h.1" for x, z in studs), mix(look.rim, INK, 0.55), 3.4)


def both_piers(svg, rng, look):
    # The ropes that tie the two together.
    for z in (-1.2, 0.15, 1.5, 2.85):
        rope = f"M{pair(project(-INSIDE, z))}Q{pair(project(0, z, -0.5))} {pair(project(INSIDE, z))}"
        svg.stroke(rope, INK, 5)
        svg.stroke(rope, "#b98f6a", 2.4, stroke_dasharray="3 3")
    for side in (-1, 1):
        pier(svg, rng, side, look)


def corner(side, x, z):
    """Where and how large a thing stands on a pier, as the scenery takes it."""
    return (*project(side * x, z), scale_at(z), side)
