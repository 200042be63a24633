using Core.Gameplay;
using Driver;
using Engine.Drawing;
using Engine.Loop;
using SkiaSharp;

namespace Levels;

/// <summary>Pictures of every stage before the first shot and a second after it, ten levels to a sheet.</summary>
static class ContactSheet
{
    public static readonly (int Width, int Height) WindowSize = (405, 720);

    const int LevelsPerSheet = 10, LongestRow = 7;

    /// <summary>Fractions of the window's height: the part that the HUD covers, and the part above the cannon.</summary>
    const float HudShare = 220 / 1920f, ShownShare = 0.78f;

    const int LongestAim = 600;

    static readonly string[] s_moments = ["before", "after"];

    static string Folder => Path.Combine(Job.Root, "artifacts", "levels");

    public static Report TakePictures(LevelStand stand, int number, LevelData level)
    {
        Directory.CreateDirectory(Path.Combine(Folder, "stages"));
        foreach (var (index, stage) in LevelStand.StagesOf(level).Index())
        {
            stand.Open(stage);
            Save(PictureFile(number, index, s_moments[0]));
            var player = new LevelPlayer();
            for (int frame = 0; frame < LongestAim && LevelController.Instance!.MovesRemaining == stage.MoveCount; frame++)
            {
                player.Play();
                QuietGame.RunFrames(1);
            }

            QuietGame.RunSeconds(1);
            Save(PictureFile(number, index, s_moments[1]));
        }

        return new Report(number, "");
    }

    public static void Compose(List<LevelSketch> levels)
    {
        foreach (var sheet in levels.Chunk(LevelsPerSheet))
        {
            foreach (string moment in s_moments) Compose(sheet, moment);
        }
    }

    static void Compose(LevelSketch[] levels, string moment)
    {
        var tiles =
            levels.SelectMany(static level => LevelStand.StagesOf(level.Data).Select((_, stage) => (level, stage))).ToList();
        var (width, height) = (WindowSize.Width, (int)(WindowSize.Height * ShownShare));
        int rows = tiles.Count > LongestRow * 2 ? 3 : 2, columns = (tiles.Count + rows - 1) / rows;
        using var sheet = new SKBitmap(columns * width, rows * height);
        using var canvas = new SKCanvas(sheet);
        using var typeface = SKTypeface.FromFile(Path.Combine(Job.Root, "content", "fonts", "Nunito-Black.ttf"));
        using var font = new SKFont(typeface, 26);
        using var hud = new SKPaint { Color = new SKColor(20, 26, 78, 140) };
        using var lettering = new SKPaint { Color = SKColors.White, IsAntialias = true };
        canvas.Clear(SKColors.White);
        foreach (var (index, (level, stage)) in tiles.Index())
        {
            var (x, y) = (index % columns * width, index / columns * height);
            using var picture = SKImage.FromEncodedData(PictureFile(level.Number, stage, moment));
            canvas.DrawImage(picture, new SKRect(0, 0, width, height), SKRect.Create(x, y, width, height),
                SKSamplingOptions.Default);
            canvas.DrawRect(x, y, width, WindowSize.Height * HudShare, hud);
            string label = stage == 0 ? $"{level.Number} {level.Name}" : $"{level.Number}, stage {stage + 1}";
            canvas.DrawText(label, x + width / 2f, y + 50, SKTextAlign.Center, font, lettering);
        }

        string file = Path.Combine(Folder, $"{levels[0].Number:000}-{moment}.png");
        using var data = sheet.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(file, data.ToArray());
        Console.WriteLine(file);
    }

    static string PictureFile(int number, int stage, string moment) =>
        Path.Combine(Folder, "stages", $"{number:000}-{stage + 1}-{moment}.png");

    static void Save(string file)
    {
        bool isSaved = false;
        void Take() => isSaved = Screenshot.Save(file);
        FrameLoop.Add(FrameStep.Drawing, GameWindow.PresentOrder - 1, Take);
        FrameLoop.IsDrawing = true;
        QuietGame.RunFrames(1);
        FrameLoop.IsDrawing = false;
        FrameLoop.Remove(FrameStep.Drawing, Take);
        if (!isSaved) throw new SketchException("Nothing can be drawn here; is OpenGL installed?");
    }
}
