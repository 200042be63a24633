/*
 * Draws five pictures of 1080 by 1920 from finished sprites and saves each as a PNG in the work
 * folder. Write pairs a file name with a drawing method, and Save gives that method a Screen over
 * a new canvas, so the pictures share nothing. Three methods place sprites by hand, while
 * Everything lays out a whole atlas in a grid. Sprite positions are centres in pixels, except for
 * the left edge that Progress takes. Later calls cover earlier ones, so the order runs from back
 * to front.
 */
using Art.Look;
using SkiaSharp;

namespace Art.Preview;

/// <summary>Whole screens put together from the finished sprites, to see at a glance what a change did.</summary>
static class Previews
{
    public static void Write()
    {
        Save("play", PlayPopup);
        Save("parts", Parts);
        Save("tasks", Tasks);
        Save("effects", screen => Everything(screen, "effects"));
        Save("toys", screen => Everything(screen, "toys"));
    }

    static void Save(string name, Action<Screen> draw)
    {
        using var surface = SKSurface.Create(new SKImageInfo(1080, 1920));
        surface.Canvas.Clear(Palette.Rgb(0x3A6CB4));
        // The drawing has to be finished before Snapshot, which captures the surface as it is at
        // that moment.
        draw(new Screen(surface.Canvas));
        using var image = surface.Snapshot();
        using var png = image.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(Path.Combine(Folders.Work, $"preview-{name}.png"), png.ToArray());
    }

    static void PlayPopup(Screen screen)
    {
        var canvas = screen.Canvas;
        screen.Sprite("ui/popup-blue", 540, 935, 920, 1210);
        screen.Sprite("ui/ribbon-coral", 540, 342, 560, 132);
        canvas.Title("Level 24", 540, 341, 82, Palette.Coral.Dark);
        screen.Sprite("ui/close", 982, 344, 100, 100);

        screen.Sprite("ui/card-mint", 540, 610, 808, 300);
        string[] rivals = ["parrot", "flamingo", "turtle"];
        for (int i = 0; i < 3; i++)
        {
            // Rows are 62 apart, at 576, 638 and 700. The index also picks the medal, so the
            // rivals are listed in order of place.
            float y = 576 + i * 62;
            screen.Icon($"avatars/{rivals[i]}", 198, y, 52);
            // The bars shorten by .18 a row, to .74, .56 and .38, and only the leader's is sun.
            Progress(screen, 332, y, 472, 32, .74f - i * .18f, i == 0 ? "sun" : "blue");
            screen.Icon($"icons/{new[] { "1st", "2nd", "3rd" }[i]}-place-medal", 884, y, 52);
        }

        screen.Sprite("ui/card", 540, 903, 808, 150);
        screen.Icon("icons/fire", 210, 899, 104);
        canvas.Heading("Win streak", 380, 874, 40, Palette.Ink);
        Progress(screen, 284, 928, 480, 40, .667f, "sun");
        screen.Icon("icons/wrapped-gift", 866, 901, 98);

        canvas.Heading("Choose your boosters", 540, 1044, 44, Palette.Ink);
        screen.Sprite("ui/booster-sun", 304, 1180, 184, 184);
        screen.Sprite("ui/selected", 304, 1180, 184, 184);
        screen.Icon("icons/barrage", 304, 1176, 136);
        screen.Sprite("ui/tick", 230, 1110, 56, 56);
        screen.Sprite("ui/badge-blue", 378, 1254, 58, 58);
        canvas.Title("3", 378, 1254, 38, Palette.Blue.Dark);
        screen.Sprite("ui/booster-blue", 540, 1180, 184, 184);
        screen.Icon("icons/ball-big", 540, 1176, 132);
        screen.Sprite("ui/plus", 614, 1254, 62, 62);
        screen.Sprite("ui/booster-grey", 776, 1180, 184, 184);
        screen.Icon("icons/locked", 776, 1166, 84);

        screen.Sprite("ui/button-green", 540, 1412, 560, 156);
        canvas.Title("Play", 540, 1405, 88, Palette.Green.Dark);
    }

    static void Tasks(Screen screen)
    {
        var canvas = screen.Canvas;
        screen.Sprite("ui/popup-sun", 540, 560, 920, 940);
        screen.Sprite("ui/ribbon-grape", 540, 96, 600, 132);
        canvas.Title("Daily tasks", 540, 95, 82, Palette.Grape.Dark);
        screen.Sprite("ui/close", 982, 98, 100, 100);
        string[] tabs = ["Today", "Tomorrow", "Week"];
        for (int i = 0; i < 3; i++)
        {
            // Tab centres fall at 270, 540 and 810. Only the first is drawn active, so its title
            // can use the plain 270.
            screen.Sprite(i == 0 ? "ui/tab" : "ui/tab-idle", 270 + i * 270, 240, 254, 76);
            if (i == 0) canvas.Title(tabs[i], 270, 237, 38, Palette.Blue.Dark);
            else canvas.Heading(tabs[i], 270 + i * 270, 240, 36, Palette.InkSoft);
        }
        string[] pictures = ["toys/can", "icons/barrage", "avatars/fox"];
        for (int i = 0; i < 3; i++)
        {
            float y = 390 + i * 192;
            screen.Sprite("ui/card", 526, y, 760, 170);
            screen.Icon(pictures[i], 220, y, 116);
            // Shares are .4, .6 and .8; at a height of 40 Progress picks the full-size track, and
            // the last row turns green.
            Progress(screen, 310, y + 28, 340, 40, .4f + .2f * i, i == 2 ? "green" : "sun");
            screen.Sprite("ui/button-small-green", 800, y, 160, 92);
            canvas.Title("Claim", 800, y - 4, 42, Palette.Green.Dark);
        }
        screen.Sprite("ui/scroll-track", 950, 582, 16, 560);
        screen.Sprite("ui/scroll-thumb", 950, 420, 16, 200);
        screen.Sprite("ui/field-active", 400, 950, 508, 92);
        canvas.Label("Your name", 300, 950, 34, Palette.InkSoft);
        screen.Sprite("ui/toggle-on", 770, 950, 148, 72);
        screen.Sprite("ui/knob", 808, 950, 72, 72);

        screen.Sprite("ui/offer-grape", 260, 1420, 356, 560);
        // The tint multiplies the sprite, so white at alpha 110 keeps its colours and fades it to
        // about 43 percent.
        screen.Sprite("ui/rays", 260, 1330, 360, 360, Palette.White.WithAlpha(110));
        canvas.Title("Big bundle", 260, 1208, 48, Palette.Grape.Dark);
        screen.Icon("icons/coins", 260, 1330, 168);
        canvas.Title("5,000", 260, 1450, 54, Palette.Sun.Dark);
        screen.Sprite("ui/button-small-green", 260, 1634, 284, 78);
        canvas.Title("$4.99", 260, 1630, 46, Palette.Green.Dark);
        screen.Sprite("ui/badge-coral", 400, 1150, 130, 62);
        canvas.Title("-60%", 400, 1150, 40, Palette.Coral.Dark);

        screen.Sprite("ui/bubble", 760, 1240, 440, 160);
        screen.Sprite("ui/bubble-tail", 640, 1338, 48, 36);
        canvas.Label("Tap the cannon to aim!", 760, 1240, 34, Palette.Ink);
        screen.Icon("large/ball-face", 640, 1480, 210);
        screen.Sprite("ui/avatar-sun", 840, 1450, 112, 112);
        screen.Icon("avatars/parrot", 840, 1450, 78);
        screen.Sprite("ui/outline", 980, 1450, 112, 112);
        screen.Sprite("ui/round-blue", 560, 1680, 104, 104);
        screen.Icon("icons/gear", 560, 1676, 62);
        string[] signs = ["back", "play", "pause", "again", "info", "alert", "tick", "left"];
        // Integer division makes two rows of four: info, at index 4, starts the second row at 670,
        // 1730.
        for (int i = 0; i < signs.Length; i++) screen.Sprite($"ui/sign-{signs[i]}", 670 + i % 4 * 100, 1640 + i / 4 * 90, 60, 60);
        screen.Sprite("ui/aim-target", 160, 1830, 88, 88);
        screen.Sprite("ui/aim-dot", 240, 1830, 34, 34);
        for (int i = 0; i < 3; i++) screen.Sprite($"ui/stage-{new[] { "done", "now", "next" }[i]}", 320 + i * 60, 1830, 36, 36);
        screen.Sprite("ui/selected", 620, 1820, 120, 120);
        screen.Sprite("ui/shadow", 800, 1820, 140, 100);
        screen.Sprite("ui/shadow-oval", 960, 1820, 200, 60);
    }

    /// <summary>
    /// Draws a bar from its left edge, with the fill over the track. The share is expected between
    /// 0 and 1, and the filled length has to exceed 6, since the fill loses 3 pixels at either end.
    /// </summary>
    static void Progress(Screen screen, float left, float y, float width, float height, float share, string tone)
    {
        // Bars up to 38 high take the small sprites: 32 does, 40 doesn't.
        string size = height > 38 ? "" : "-small";
        screen.Sprite($"ui/track{size}", left + width / 2, y, width, height);
        // For left 284, width 480 and share .667 the filled part is about 320 long, so the sprite
        // is 314 wide around 444 and runs from 287 to 601.
        screen.Sprite($"ui/fill{size}-{tone}", left + width * share / 2, y, width * share - 6, height - 6);
    }

    static void Parts(Screen screen)
    {
        string[] tones = ["green", "blue", "sun", "coral", "grape", "mint", "pink", "grey"];
        for (int i = 0; i < tones.Length; i++)
        {
            // Eight tones 190 apart end at y 1420, which leaves the foot of the picture free for
            // the counters and the bar.
            float y = 90 + i * 190;
            screen.Sprite($"ui/button-{tones[i]}", 170, y, 280, 156);
            screen.Sprite($"ui/button-{tones[i]}-pressed", 470, y, 280, 156);
            screen.Sprite($"ui/button-small-{tones[i]}", 730, y - 40, 190, 84);
            screen.Sprite($"ui/button-small-{tones[i]}-pressed", 730, y + 52, 190, 66);
            screen.Sprite($"ui/disc-{tones[i]}", 930, y - 20, 140, 140);
            screen.Icon("icons/trophy", 930, y - 28, 104);
            screen.Sprite($"ui/label-{tones[i]}", 930, y + 46, 124, 44);
        }
        screen.Sprite("ui/counter", 190, 1630, 290, 68);
        screen.Icon("icons/coin", 70, 1630, 88);
        screen.Sprite("ui/plus", 302, 1630, 54, 54);
        screen.Sprite("ui/header", 540, 1630, 300, 118);
        screen.Sprite("ui/moves", 840, 1630, 214, 106);
        screen.Icon("icons/ball", 790, 1630, 74);
        screen.Sprite("ui/bar", 540, 1822, 1100, 196);
        screen.Sprite("ui/bar-page", 540, 1807, 372, 226);
        screen.Icon("icons/shop", 170, 1800, 106);
        screen.Icon("icons/desert-island", 540, 1770, 130);
    }

    /// <summary>A whole atlas with its names.</summary>
    static void Everything(Screen screen, string atlas)
    {
        int i = 0;
        foreach (string name in screen.Names(atlas))
        {
            // Six columns with cells of 180: index 7 lands in column 1 of row 1, thus at 270, 270.
            // Ten rows, or 60 sprites, fit the height; later ones run off the foot.
            float x = 90 + i % 6 * 180, y = 90 + i / 6 * 180;
            screen.Icon($"{atlas}/{name}", x, y, 130);
            screen.Canvas.Label(name, x, y + 82, 20, Palette.White);
            i++;
        }
    }
}
