using Engine.Drawing;
using Engine.Loop;
using SkiaSharp;

namespace Driver;

/// <summary>Films while the script goes on, and lays the pictures out on contact sheets, each with its second.</summary>
sealed class Film
{
    /// <summary>Of one picture on the sheet, in pixels, whatever the window's shape.</summary>
    const float PictureArea = 100_000;

    const int Columns = 8, MostRows = 5, LabelSize = 26;

    readonly Session m_session;
    readonly string m_name;
    readonly int m_frames, m_step;
    readonly List<(SKBitmap Picture, int Frame)> m_pictures = [];
    int m_frame, m_sheets;

    public Film(Session session, string name, double seconds, int rate)
    {
        (m_session, m_name, m_frames) = (session, name, Session.FramesIn(seconds));
        m_step = Math.Max(1, Session.FramesIn(1.0 / rate));
        session.FrameRan += Advance;
        session.Ending += End;
    }

    void Take()
    {
        FrameLoop.Run(FrameStep.Drawing);
        if (Screenshot.Take() is not { } picture) return;
        using (picture)
        {
            float scale = MathF.Min(1, MathF.Sqrt(PictureArea / (picture.Width * picture.Height)));
            var size = new SKSizeI((int)(picture.Width * scale), (int)(picture.Height * scale));
            m_pictures.Add((picture.Resize(size, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear)), m_frame));
        }

        if (m_pictures.Count == Columns * MostRows) WriteSheet();
    }

    void Advance()
    {
        if (m_frame % m_step == 0) Take();
        if (++m_frame >= m_frames) End();
    }

    void End()
    {
        m_session.FrameRan -= Advance;
        m_session.Ending -= End;
        if (m_pictures.Count > 0) WriteSheet();
    }

    void WriteSheet()
    {
        int width = m_pictures.Max(static shot => shot.Picture.Width), height = m_pictures.Max(static shot => shot.Picture.Height);
        int columns = Math.Min(Columns, m_pictures.Count), rows = (m_pictures.Count + Columns - 1) / Columns;
        using var sheet = new SKBitmap(columns * width, rows * height);
        using var canvas = new SKCanvas(sheet);
        using var typeface = SKTypeface.FromFile(Path.Combine(App.ContentFolder, "fonts", "Nunito-Black.ttf"));
        using var font = new SKFont(typeface, LabelSize);
        using var lettering = new SKPaint { Color = SKColors.White, IsAntialias = true };
        using var outline = new SKPaint { Color = SKColors.Black, IsAntialias = true, IsStroke = true, StrokeWidth = 5 };
        foreach (var (index, (picture, frame)) in m_pictures.Index())
        {
            var (x, y) = (index % Columns * width, index / Columns * height);
            canvas.DrawBitmap(picture, x, y, SKSamplingOptions.Default);
            string label = $"{frame * Session.FrameSeconds:0.00}";
            canvas.DrawText(label, x + 8, y + LabelSize, SKTextAlign.Left, font, outline);
            canvas.DrawText(label, x + 8, y + LabelSize, SKTextAlign.Left, font, lettering);
            picture.Dispose();
        }

        m_pictures.Clear();
        string file = Path.Combine(m_session.Output, ++m_sheets == 1 ? $"{m_name}.png" : $"{m_name}-{m_sheets}.png");
        using var data = sheet.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(file, data.ToArray());
    }
}
