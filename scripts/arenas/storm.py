"""The inside of a storm, and what it has carried off."""

import math

from drawing import BOTTOM, INK, LEFT, RIGHT, TOP, line, mix, number, pair, polygon

EYE = (640, 30)


def cloud_ring(svg, rng, radius, rim, colour):
    """One turn of the wall: all that lies outside a ring of billows. Larger rings are nearer, and sink lower."""
    count, start = int(10 + radius / 32), rng.uniform(0, math.tau)
    angles = [start + math.tau * (i + rng.uniform(-0.33, 0.33)) / count for i in range(count)]
    points = [(EYE[0] + radius * math.cos(a), EYE[1] + radius * (0.26 + 0.5 * math.sin(a) - 0.07 * math.cos(a))) for a in angles]
    hole = f"M{pair(points[0])}"
    for first, second in zip(points, points[1:] + points[:1]):
        bulge = number(math.dist(first, second) * 0.62)
        hole += f"A{bulge} {bulge} 0 0 0 {pair(second)}"
    wall = polygon([(LEFT, TOP), (RIGHT, TOP), (RIGHT, BOTTOM), (LEFT, BOTTOM)]) + hole + "Z"
    svg.fill(wall, mix(colour, rim, 0.17), fill_rule="evenodd")
    svg.fill(wall, colour, fill_rule="evenodd", transform=f"translate({pair(EYE)}) scale(1.014) translate({-EYE[0]} {-EYE[1]})")


def winds(svg, rng, colour, count):
    for _ in range(count):
        radius, start = rng.uniform(520, 1050), rng.uniform(0, math.tau)
        angles = (start + i * 0.04 for i in range(9))
        points = [(EYE[0] + radius * math.cos(a), EYE[1] + radius * (0.26 + 0.5 * math.sin(a))) for a in angles]
        svg.stroke(line(points), colour, 2.5, stroke_opacity=0.2)


def lightning(svg, x, y, scale, mirror):
    with svg.placed(x, y, scale, mirror=mirror):
        svg.glow(0, 60, 150, "#c9b0ff", 0.45)
        svg.fill("M4 0L-20 52L-3 50L-26 104L-12 101L-30 160L10 88L-6 91L22 36L4 39L20 0Z", "#fff1cf", fill_opacity=0.9)
        svg.stroke("M10 40L36 66L30 78L50 100", "#fff1cf", 2, stroke_opacity=0.7)


def plank(svg, x, y, scale, turn):
    with svg.placed(x, y, scale, turn):
        svg.outlined("M-30-6H28L21-2L31 1L24 6H-30Z", "#7d5560")
        svg.stroke("M-24 0h.1M-14 1H8", INK, 1.6, stroke_opacity=0.5)


def wreck(svg, x, y, scale, turn):
    """The end of a pier, torn off with its piles."""
    with svg.placed(x, y, scale, turn):
        svg.outlined("M-36 0h10v38l-5-6l-5 12zM20 0h10v22l-4 9l-6-7z", "#4b3350")
        svg.outlined("M-50-14H44L36-9L56-5L46 0L52 6H-58Z", "#7d5560")
        svg.stroke("M-30-14L-35 6M-10-14L-12 6M10-14L12 6M28-14L33 6", INK, 1.2, stroke_opacity=0.6)
