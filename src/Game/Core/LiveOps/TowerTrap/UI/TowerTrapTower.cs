using System.Collections;
using System.Numerics;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.TowerTrap;

/// <summary>
/// Builds the castle for a number of wins, and scrolls along it. Lengths are in units of the canvas, upwards from its foot.
/// </summary>
public sealed class TowerTrapTower : Component
{
    readonly List<TowerTrapStation> m_stations = [];
    readonly List<SceneObject> m_generated = [];

    [Authored] ScrollView m_scrollView = null!;
    [Authored] TowerTrapStation m_startStation = null!, m_topStation = null!;
    [Authored] SceneObject m_platformTemplate = null!, m_platformParent = null!, m_decorationParent = null!;

    /// <summary>One stands beside each platform, in turn and on alternating sides.</summary>
    [Authored] List<SceneObject> m_decorations = [];

    /// <summary>Reaches up to the top station.</summary>
    [Authored] Rect m_wall = null!;
    [Authored] float m_sideOffset = 234, m_firstPlatformY = 860, m_platformSpacing = 400, m_topGap = 520, m_topHeight = 1330;

    /// <summary>The share of the view's height at which a station is shown.</summary>
    [Authored] float m_focus = 0.35f;

    [Authored] public float ScrollDuration { get; private set; } = 0.6f;

    public TowerTrapStation GetStation(int progress) => m_stations[Math.Clamp(progress, 0, m_stations.Count - 1)];

    public void SetDragEnabled(bool isEnabled) => m_scrollView.Enabled = isEnabled;

    /// <summary>The stations below the given one are gone.</summary>
    public void Build(int requiredWins, int station)
    {
        foreach (var copy in m_generated)
        {
            // Switched off first, so that its idle motions end before their object does.
            copy.SetActive(false);
            copy.Destroy();
        }

        m_generated.Clear();
        m_stations.Clear();
        m_stations.Add(m_startStation);
        float y = m_startStation.Owner.LocalPosition.Y;
        for (int i = 1; i < requiredWins; i++)
        {
            int side = i % 2 == 1 ? 1 : -1;
            y = m_firstPlatformY + m_platformSpacing * (i - 1);
            m_stations.Add(Place(m_platformTemplate, m_platformParent, side * m_sideOffset, y).Get<TowerTrapStation>()!);
            m_stations[i].SetMirrored(side > 0);
            Place(m_decorations[i % m_decorations.Count], m_decorationParent, 0, y).LocalScale = new Vector3(side, 1, 1);
        }
        y += m_topGap;
        m_stations.Add(m_topStation);
        m_topStation.Owner.LocalPosition = new Vector3(0, y, 0);
        m_topStation.SetReached(station >= requiredWins);
        for (int i = 0; i < requiredWins; i++) m_stations[i].Owner.SetActive(i >= station);
        m_wall.Height = y - m_wall.AnchoredPosition.Y;
        m_scrollView.Content.Height = y + m_topHeight;
        m_scrollView.Stop();
        m_scrollView.VerticalPosition = PositionOf(station);
    }

    public IEnumerator ScrollToStation(int station)
    {
        float from = m_scrollView.VerticalPosition, to = PositionOf(station);
        for (float t = 0; t < 1; t += Time.UnscaledDelta / ScrollDuration)
        {
            m_scrollView.VerticalPosition = float.Lerp(from, to, t * t * (3 - 2 * t));
            yield return null;
        }
        m_scrollView.VerticalPosition = to;
    }

    float PositionOf(int station)
    {
        float view = m_scrollView.Viewport.Height, hidden = m_scrollView.Content.Height - view;
        return hidden > 0 ? Math.Clamp((GetStation(station).Owner.LocalPosition.Y - m_focus * view) / hidden, 0, 1) : 0;
    }

    SceneObject Place(SceneObject template, SceneObject parent, float x, float y)
    {
        var copy = template.Clone(parent);
        copy.LocalPosition = new Vector3(x, y, 0);
        m_generated.Add(copy);
        return copy;
    }
}
