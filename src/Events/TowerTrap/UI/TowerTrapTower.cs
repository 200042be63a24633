using System.Collections;
using System.Numerics;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.TowerTrap;

/// <summary>
/// Builds the castle for a number of wins, and scrolls along it. Lengths are in units of the canvas, from the middle of its foot.
/// </summary>
public sealed class TowerTrapTower : Component
{
    readonly List<TowerTrapStation> m_stations = [];
    readonly List<SceneObject> m_generated = [];

    [Authored] ScrollView m_scrollView = null!;
    [Authored] TowerTrapStation m_startStation = null!, m_topStation = null!;

    /// <summary>A ledge of the left side; those on the right are mirrored.</summary>
    [Authored] SceneObject m_platformTemplate = null!;
    [Authored] SceneObject m_platformParent = null!;
    [Authored] List<TowerTrapTowerRepeat> m_repeats = [];
    [Authored] List<TowerTrapTowerStretch> m_stretches = [];
    [Authored] float m_sideOffset = 234, m_firstPlatformY = 860, m_platformSpacing = 400, m_topGap = 520, m_topHeight = 1330;
    [Authored] bool m_firstPlatformOnRight = true;

    /// <summary>The share of the view's height at which a station is shown.</summary>
    [Authored] float m_focus = 0.35f;

    Routine? m_scrollRoutine;

    [Authored] public float ScrollDuration { get; private set; } = 0.6f;

    /// <summary>0 before the first build.</summary>
    public int BuiltWins { get; private set; }

    /// <summary>The spots that every station has.</summary>
    public int SpotCount => m_stations.Min(static station => station.SpotCount);

    TowerTrapTowerLayout Layout => new(
        m_startStation.Owner.LocalPosition.Y, m_firstPlatformY, m_platformSpacing, m_topGap, m_topHeight, m_firstPlatformOnRight);

    public TowerTrapStation GetStation(int progress) => m_stations[Math.Clamp(progress, 0, m_stations.Count - 1)];

    public void SetDragEnabled(bool isEnabled) => m_scrollView.Enabled = isEnabled;

    public void Build(int requiredWins)
    {
        ClearGenerated();
        var (layout, wins) = (Layout, Math.Max(1, requiredWins));

        // Switching it off undoes its break.
        m_startStation.Owner.SetActive(false);
        m_stations.Add(m_startStation);
        for (int i = 1; i < wins; i++) m_stations.Add(BuildPlatform(i, layout));
        m_stations.Add(m_topStation);
        m_topStation.Owner.LocalPosition = m_topStation.Owner.LocalPosition with { Y = layout.TopY(wins) };

        foreach (var repeat in m_repeats) BuildRepeat(repeat, layout, wins);
        foreach (var stretch in m_stretches) stretch.Apply(layout, wins);
        m_scrollView.Content.Height = layout.ArtHeight(wins);
        BuiltWins = wins;
    }

    /// <summary>The stations below the given one are gone, except for the remains of those that were seen to break.</summary>
    public void ShowFrom(int progress)
    {
        foreach (var (index, station) in m_stations.Index()) station.Owner.SetActive(index >= progress || station.IsBroken);
        m_topStation.SetReached(progress >= BuiltWins);
    }

    public void ScrollToStation(int progress, bool animate)
    {
        m_scrollRoutine?.Stop();
        m_scrollView.Stop();
        float view = m_scrollView.Viewport.Height, content = m_scrollView.Content.Height;
        float offset = TowerTrapTowerLayout.ScrollOffset(Layout.StationY(progress, BuiltWins), view, content, m_focus);
        float position = content > view ? offset / (content - view) : 0;
        if (animate && ScrollDuration > 0) m_scrollRoutine = StartRoutine(ScrollRoutine(m_scrollView.VerticalPosition, position));
        else m_scrollView.VerticalPosition = position;
    }

    void ClearGenerated()
    {
        foreach (var copy in m_generated)
        {
            // Switched off first, so that its idle motions end before their object does.
            copy.SetActive(false);
            copy.Destroy();
        }

        m_generated.Clear();
        m_stations.Clear();
    }

    TowerTrapStation BuildPlatform(int number, TowerTrapTowerLayout layout)
    {
        bool isOnRight = layout.IsOnRight(number);
        var copy = Place(m_platformTemplate, m_platformParent, isOnRight ? m_sideOffset : -m_sideOffset, layout.PlatformY(number));
        copy.Name = $"Platform_{number}";
        var platform = copy.Get<TowerTrapStation>()!;
        platform.SetMirrored(isOnRight);
        return platform;
    }

    void BuildRepeat(TowerTrapTowerRepeat repeat, TowerTrapTowerLayout layout, int wins)
    {
        foreach (var (template, y, isMirrored) in repeat.Copies(layout, wins))
        {
            float side = isMirrored ? -1 : 1;
            Place(template, repeat.Parent, side * template.LocalPosition.X, y).LocalScale *= new Vector3(side, 1, 1);
        }
    }

    SceneObject Place(SceneObject template, SceneObject parent, float x, float y)
    {
        var copy = template.Clone(parent);
        copy.LocalPosition = new Vector3(x, y, 0);
        m_generated.Add(copy);
        return copy;
    }

    IEnumerator ScrollRoutine(float from, float to)
    {
        for (float t = 0; t < 1; t += Time.UnscaledDelta / ScrollDuration)
        {
            m_scrollView.VerticalPosition = float.Lerp(from, to, t * t * (3 - 2 * t));
            yield return null;
        }

        m_scrollView.VerticalPosition = to;
    }
}

/// <summary>A row of decorations that is copied along the tower's height.</summary>
public sealed class TowerTrapTowerRepeat
{
    /// <summary>Used in turn.</summary>
    [Authored] public List<SceneObject> Templates { get; set; } = [];

    [Authored] public SceneObject Parent { get; set; } = null!;
    [Authored] public float StartY { get; set; }
    [Authored] public float Spacing { get; set; } = 1;
    [Authored] public TowerTrapTowerEdge Until { get; set; }
    [Authored] public float UntilOffset { get; set; }

    /// <summary>The first copy stands at the upper end, and the others follow downwards.</summary>
    [Authored] public bool AlignToTop { get; set; }

    /// <summary>Every other copy is mirrored across the tower's axis.</summary>
    [Authored] public bool AlternateSides { get; set; }

    public IEnumerable<(SceneObject Template, float Y, bool IsMirrored)> Copies(TowerTrapTowerLayout layout, int requiredWins)
    {
        float endY = layout.EdgeY(Until, requiredWins) + UntilOffset;
        int count = Templates.Count > 0 ? TowerTrapTowerLayout.RepeatCount(StartY, endY, Spacing) : 0;
        return Enumerable.Range(0, count).Select(i =>
            (Templates[i % Templates.Count], AlignToTop ? endY - Spacing * i : StartY + Spacing * i, AlternateSides && i % 2 == 1));
    }
}

/// <summary>An image that reaches from a fixed height up to an edge of the tower.</summary>
public sealed class TowerTrapTowerStretch
{
    [Authored] public Rect Target { get; set; } = null!;
    [Authored] public float BottomY { get; set; }
    [Authored] public TowerTrapTowerEdge Until { get; set; }
    [Authored] public float UntilOffset { get; set; }

    public void Apply(TowerTrapTowerLayout layout, int requiredWins)
    {
        float height = layout.EdgeY(Until, requiredWins) + UntilOffset - BottomY;
        if (height <= 0) return;
        Target.Height = height;
        Target.AnchoredPosition = Target.AnchoredPosition with { Y = BottomY + height * Target.Pivot.Y };
    }
}
