"""What stands around the piers. Each thing is drawn upwards from its foot."""

import math

from drawing import BOTTOM, DARK_GOLD, GOLD, INK, LEFT, LIGHT_GOLD, RIGHT, TOP, line, mix, number, pair, polygon

LAMPLIGHT = "#ffb55e"


def sky(svg, stops):
    svg.fill(polygon([(LEFT, TOP), (RIGHT, TOP), (RIGHT, BOTTOM), (LEFT, BOTTOM)]), svg.gradient(stops))


def stars(svg, rng, lowest, count):
    for _ in range(count):
        x, y = rng.uniform(LEFT, RIGHT), rng.uniform(TOP, lowest)
        opacity = rng.uniform(0.4, 1) * min(1, (lowest - y) / 90)
        if rng.random() < 0.12:
            svg.fill(f"M{pair((x, y - 5))}q.6 4.4 5 5q-4.4 .6-5 5q-.6-4.4-5-5q4.4-.6 5-5", "#fff4dc", fill_opacity=opacity)
        else:
            svg.circle(x, y, rng.uniform(0.6, 1.4), "#fff4dc", fill_opacity=opacity)


def moon(svg, x, y, radius, halo):
    svg.glow(x, y, radius * 3.6, halo, 0.6)
    svg.circle(x, y, radius, "#fff1cf")
    for dx, dy, size in ((-0.35, -0.25, 0.2), (0.3, 0.3, 0.26), (0.35, -0.45, 0.11), (-0.35, 0.45, 0.1)):
        svg.circle(x + dx * radius, y + dy * radius, size * radius, "#f1d9b4")


def wisps(svg, rng, top, bottom, colour, count):
    for _ in range(count):
        x, y, length = rng.uniform(LEFT, RIGHT), rng.uniform(top, bottom), rng.uniform(60, 170)
        svg.stroke(f"M{pair((x, y))}h{length:.0f}m{-length * 0.6:.0f} 6h{length * 0.9:.0f}", colour, 6, stroke_opacity=0.22)


def cloud_bank(svg, rng, y, size, rim, lit, shade, depth):
    """A row of billows across the picture, lit along their tops."""
    x, path = LEFT - rng.uniform(0, size), ""
    start = x
    while x < RIGHT:
        width = size * rng.uniform(0.7, 1.7)
        x += width
        path += f"A{number(width * 0.58)} {number(width * 0.42)} 0 0 1 {pair((x, y + size * 0.22 * math.sin(x / size / 1.3 + y)))}"
    outline = f"M{pair((start, y))}{path}V{y + depth:.0f}H{start:.0f}Z"
    svg.fill(outline, mix(lit, rim, 0.3))
    svg.fill(outline, svg.gradient([(y - size * 0.5, mix(lit, rim, 0.1)), (y + size * 0.9, shade)]),
             transform=f"translate({number(size * 0.03)} {number(size * 0.07 + 1)})")


def windows(svg, rng, width, height, lit_share):
    lit = ""
    for row in range(int(height // 15)):
        columns = max(1, int(width // 13))
        for column in range(columns):
            if rng.random() < lit_share:
                lit += f"M{number((column - (columns - 1) / 2) * 11 - 2)} {-height + 13 + row * 14:.0f}v-5a2 2 0 0 1 4 0v5z"
    if lit:
        svg.fill(lit, "#ffd27e")


def house(svg, rng, x, y, scale, wall, roof, crookedness=2, lit_share=0.5, foundation=40):
    width, height, gable = rng.uniform(24, 42), rng.uniform(26, 56), rng.uniform(16, 30)
    half = width / 2
    with svg.placed(x, y, scale, rng.uniform(-crookedness, crookedness), rng.choice((-1, 1))):
        svg.fill(polygon([(-half + 2, foundation), (-half, -height), (half, -height), (half - 2, foundation)]), wall)
        svg.fill(f"M{half * 0.3:.0f} {-height:.0f}v{-gable * 0.9:.0f}h-1v-3h8v3h-1V{-height:.0f}z", wall)
        peak = rng.uniform(-1, 1) * crookedness
        svg.fill(f"M{pair((-half - 5, -height + 2))}Q{pair((-half * 0.35, -height - gable * 0.35))} {pair((peak, -height - gable))}"
                 f"Q{pair((half * 0.35, -height - gable * 0.35))} {pair((half + 5, -height + 2))}Z", roof)
        windows(svg, rng, width, height, lit_share)


def town(svg, rng, left, right, y, scale, wall, roof, **options):
    x = left
    while x < right:
        house(svg, rng, x, y + rng.uniform(-6, 6) * scale, scale * rng.uniform(0.85, 1.15), wall, roof, **options)
        x += rng.uniform(26, 40) * scale


def lighthouse(svg, x, y, scale, wall, band):
    with svg.placed(x, y, scale):
        svg.fill("M0-104L-330-150V-84ZM0-104L250-134V-92Z", LIGHT_GOLD, fill_opacity=0.1)
        svg.glow(0, -104, 64, LIGHT_GOLD, 0.85)
        svg.fill("M-20 30L-11-92H11L20 30Z", wall)
        svg.fill("M-13-66H13L14.4-46H-14.4ZM-16-24H16L17.5-4H-17.5Z", band)
        svg.fill("M-8-95v-18h16v18z", "#fff4dc")
        svg.fill("M-16-90v-6h32v6zM-13-112Q-4-117 0-129Q4-117 13-112Z", wall)


def sky_boat(svg, x, y, scale, mirror, hull, cloth, stripe):
    with svg.placed(x, y, scale, -3 * mirror, mirror):
        svg.stroke("M-28-4L-34-44M26-4L32-44M0-2V-36", INK, 1.4)
        svg.outlined("M-50-62L-74-84L-68-62L-74-42Z", stripe)
        svg.outlined("M-60-62C-44-98 60-100 62-62C60-26-44-28-60-62Z", cloth)
        svg.fill("M-57-62C-30-84 50-84 61-62C40-72-30-72-57-62C-30-52 40-52 61-62C50-40-30-40-57-62Z", stripe)
        svg.outlined("M-42-12Q0 0 48-16Q38 18 0 18Q-34 18-42-12Z", hull)
        svg.stroke("M-36-2Q0 9 41-5", DARK_GOLD, 2)
        svg.glow(52, -4, 26, LAMPLIGHT, 0.8)
        for centre in ((-14, 9), (0, 11), (14, 9), (52, -4)):
            svg.circle(*centre, 2.6, LIGHT_GOLD)


def lamp_post(svg, x, y, scale, mirror):
    with svg.placed(x, y, scale, mirror=mirror):
        svg.glow(0, -58, 62, LAMPLIGHT, 0.7)
        svg.outlined("M-7 2L-4-9H-2V-44H2V-9H4L7 2Z", "#3a2a55")
        svg.outlined("M-6-46L-10-67H10L6-46Z", GOLD)
        svg.fill("M-3-49L-5-64H5L3-49Z", "#fff8e4")
        svg.outlined("M-13-67Q-4-70 0-79Q4-70 13-67ZM-7-46h14v3h-14z", "#3a2a55")


def paper_lantern(svg, x, y, scale, colour):
    with svg.placed(x, y, scale):
        svg.glow(0, 11, 34, colour, 0.55)
        svg.outlined("M-5 2C-15 5-15 18-5 21H5C15 18 15 5 5 2Z", colour, 1.4)
        svg.fill("M-2 3C-8 7-8 16-2 20H2C8 16 8 7 2 3Z", mix(colour, "#fff8e4", 0.65))
        svg.fill("M-5-1h10v3h-10zM-5 21h10v2h-4v5h-2v-5h-4z", INK)


def hang(svg, start, end, sag, count):
    """Draws a cord, and returns that many points along it."""
    def at(share):
        return start[0] + (end[0] - start[0]) * share, start[1] + (end[1] - start[1]) * share + 4 * sag * share * (1 - share)

    svg.stroke(line(at(i / 12) for i in range(13)), INK, 1.6)
    return [at((i + 1) / (count + 1)) for i in range(count)]


def stall(svg, rng, x, y, scale, cloth):
    with svg.placed(x, y, scale):
        svg.fill("M-36 40V-44H36V40Z", "#2b1438")
        svg.fill("M-32-16V-44H32V-16Z", svg.gradient([(-44, "#ffd489"), (-16, "#d9744f")]))
        for i in range(6):
            svg.circle(-25 + i * 10, -18, rng.uniform(3, 5.5), rng.choice(("#8d2f52", "#b4532f", "#5b2c62")))
        svg.outlined("M-38-16h76v5h-76z", "#7b4450", 1.4)
        for i in range(7):
            top, hem = -28 + i * 8, -42 + i * 12
            svg.fill(f"M{top} -64h8L{hem + 12} -44a6 6 0 0 1-12 0Z", "#e9c3a2" if i % 2 else cloth)
        svg.fill("M-29-64Q-8-68 0-80Q8-68 29-64Z", mix(cloth, INK, 0.35))


def chimney(svg, x, y, scale, mirror):
    with svg.placed(x, y, scale, 3 * mirror, mirror):
        svg.stroke("M2-56c-12-12 10-18 0-30s8-16 4-26", "#c3cdf5", 8, stroke_opacity=0.16)
        svg.outlined("M-3-36V-52H7V-36Z", "#b06a58")
        svg.outlined("M-12 4L-13-32H13L12 4Z", "#7c4863")
        svg.fill("M4 3V-31H12L11 3Z", "#5d3556")
        svg.stroke("M-12-20H12M-12-9H12M-3-31v11M3-20v11M-4-9V3", INK, 1, stroke_opacity=0.5)
        svg.outlined("M-16-31v-7h32v7z", "#9c93c4")


def cat(svg, x, y, scale, mirror):
    with svg.placed(x, y, scale, mirror=mirror):
        svg.fill("M-9 0C-13-10-8-17-5-20C-9-23-8-28-8-34L-3-30H3L8-34C8-28 9-23 5-20C8-15 10-8 8 0Z", INK)
        svg.stroke("M-7-2C-20 0-22-10-17-16", INK, 3.4)
        svg.stroke("M-4-25h2M2-25h2", GOLD, 1.8)


def washing(svg, start, end, sag, colours):
    shapes = ("M-7 0H7L13 6L9 10L7 8V20H-7V8L-9 10L-13 6Z", "M-8 0H8L9 22H2L0 8L-2 22H-9Z", "M-3 0H3V11L8 14L6 18L-3 14Z")
    for i, (point, colour) in enumerate(zip(hang(svg, start, end, sag, len(colours)), colours)):
        with svg.placed(*point, 0.9, i * 7 % 13 - 6):
            svg.outlined(shapes[i % len(shapes)], colour, 1.4)
