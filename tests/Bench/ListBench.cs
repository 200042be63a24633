using System.Diagnostics;
using System.Globalization;
using System.Numerics;
using Engine.Content;
using Engine.Drawing;
using Engine.Loop;
using Engine.Objects;
using Engine.UI;
using Foundation;
using Foundation.UIComponents;

namespace Bench;

/// <summary>A list of a thousand rows that scrolls fast, so that a new row appears in every second frame.</summary>
static class ListBench
{
    const int Rows = 1000;
    const float RowHeight = 170;
    const float Speed = 90;

    const string Row = """
        <Object name="Row"><Rect size="804 170"/><Image sprite="art/ui/card"/><PoolObject autoReturnAfterMs="-1"/>
          <Object name="Icon"><Rect anchor="0 0.5" position="90 0" size="110 110"/><Image sprite="art/icons/trophy"/></Object>
          <Object name="Title"><Rect margins="170 20 40 90"/><Text text="" style="text/heading"/></Object>
          <Use template="ui/ProgressBar"><Rect anchor="0.5 0" position="40 50"/></Use>
        </Object>
        """;

    public static void Run()
    {
        MainThread.Claim();
        DrawingModule.Connect();
        Canvases.Connect();
        string folder = Directory.CreateTempSubdirectory("bench-").FullName;
        File.WriteAllText(Path.Combine(folder, "Row.xml"), Row);
        ContentFiles.AddFolder(folder);
        ContentModule.Connect();

        var view = new SceneObject("List", new SceneObject("Canvas").Add<Canvas>().Owner);
        view.Add<Rect>().Size = new Vector2(804, 1400);
        var list = view.Add<LazyScrollRect>();
        list.Content = new SceneObject("Content", view).Add<Rect>();
        list.Orientation = ScrollOrientation.TopDown;
        list.SetController(new Scores());
        long start = Stopwatch.GetTimestamp();
        list.Refresh();
        Print($"first rows, ms: {Stopwatch.GetElapsedTime(start).TotalMilliseconds:0.0}");

        double end = Rows * RowHeight - 1400;
        for (int i = 0; i < 2000; i++) Scroll(list, end);
        Samples.Take(4000, () => Scroll(list, end)).Print("frame of a racing list");
        Print($"rows that exist: {list.Content.Owner.Children.Length}");
        Directory.Delete(folder, recursive: true);
    }

    static void Scroll(LazyScrollRect list, double end)
    {
        list.Position = list.Position >= end ? 0 : list.Position + Speed;
        FrameLoop.RunFrame(1 / 60.0);
    }

    static void Print(FormattableString line) => Console.WriteLine(line.ToString(CultureInfo.InvariantCulture));

    sealed class Scores : ILazyScrollRectController
    {
        readonly PoolObject m_template = Assets.Load<SceneObject>("Row").Get<PoolObject>()!;
        readonly string[] m_names = [.. Enumerable.Range(1, Rows).Select(static i => $"Player {i}")];

        public int GetItemCount() => Rows;

        public double GetItemHeight(int index, Rect container) => RowHeight;

        public void OnItemVisible(int index, out object? view, out Rect? viewTransform)
        {
            var row = PrefabPool.Rent(m_template);
            row.Owner.Find("Title")!.Get<Text>()!.Value = m_names[index];
            view = row;
            viewTransform = Rect.Of(row.Owner);
        }

        public void OnItemInvisible(int index, object view) => PrefabPool.ReturnInstance((PoolObject)view);

        public void OnVisibleItemIndexChanged(object view, int oldIndex, int newIndex) { }
    }
}
