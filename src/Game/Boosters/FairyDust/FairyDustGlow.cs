/*
 * Begin collects the toys that can glow and gives each a row and a reveal time. OnUpdate then
 * advances m_time, and Shine works out each brightness from that clock and the entry's RevealAt
 * and ReleaseAt, so Reveal and Release only have to set times. Begin comes first: Reveal finds
 * only entries that it made, and Release does nothing before it. Entries are dropped when dark or
 * when their toy is completed or gone, and an empty list ends the component with its owner.
 */
using Core.Gameplay;
using Engine.Loop;
using Engine.Maths;

namespace Core.Boosters;

/// <summary>
/// Fades the glow of the chosen toys in and out, row by row or on demand, and destroys itself when all are dark.
/// </summary>
public sealed class FairyDustGlow : Component
{
    /// <summary>
    /// Infinity needs no special case: m_time stays below Never, and Never plus a fade is still
    /// Never. ShortestFade keeps the divisions in Shine away from zero.
    /// </summary>
    const float Never = float.PositiveInfinity, ShortestFade = 0.01f;

    readonly List<Entry> m_entries = [];

    FairyDustGlowSettings m_settings = new();
    float m_time;
    bool m_running;
    bool m_released;

    /// <summary>Until the last row shines in full; on demand, the length of one fade.</summary>
    public float RevealSeconds { get; private set; }

    float FadeIn => MathF.Max(m_settings.FadeInSeconds, ShortestFade);

    float FadeOut => MathF.Max(m_settings.FadeOutSeconds, ShortestFade);

    /// <param name="particles">Sparkles that are fitted to each glowing mesh.</param>
    /// <param name="revealOnDemand">Each toy waits for <see cref="Reveal"/>.</param>
    /// <returns>False if none of them can glow.</returns>
    public bool Begin(IEnumerable<Obstacle> items, FairyDustGlowSettings settings, SceneObject? particles, bool revealOnDemand)
    {
        m_settings = settings;
        foreach (var item in items)
        {
            if (item == null || item.Completed) continue;
            var (glow, visuals) = (ObstacleGlow.Find(item), ObstacleGlow.VisualsOf(item));
            // A toy without visuals must be skipped here, because Max throws on an empty sequence.
            if (glow == null || !glow.IsUsable || visuals.Count == 0) continue;
            m_entries.Add(new Entry(item, glow, visuals.Max(static visual => visual.Bounds.Max.Y)));
            glow.Show(visuals, particles);
        }

        AssignReveal(revealOnDemand);
        return m_running = m_entries.Count > 0;
    }

    public void Reveal(Obstacle obstacle)
    {
        var entry = m_entries.Find(entry => entry.Obstacle == obstacle);
        // Matches only an entry that still waits, so a second call doesn't restart its fade and an
        // unknown toy is ignored.
        if (entry is { RevealAt: Never }) entry.RevealAt = m_time;
    }

    /// <summary>The rows go out from the top down.</summary>
    public void Release()
    {
        if (!m_running || m_released) return;
        m_released = true;
        foreach (var entry in m_entries) entry.ReleaseAt = m_time + MathF.Max(m_settings.ReleaseStagger, 0) * entry.Row;
    }

    public override void OnUpdate()
    {
        if (!m_running) return;
        m_time += Time.Delta;
        float pulse = 1 + m_settings.PulseAmount * MathF.Sin(m_time * m_settings.PulseSpeed);
        // Runs backwards because Drop removes the entry at i, which shifts those behind it.
        for (int i = m_entries.Count - 1; i >= 0; i--)
        {
            var entry = m_entries[i];
            bool isGone = entry.Obstacle == null || entry.Obstacle.Completed || entry.Glow == null;
            if (!isGone && m_time < entry.ReleaseAt + FadeOut) Shine(entry, pulse);
            else Drop(i);
        }

        if (m_entries.Count == 0) Finish();
    }

    public void Finish()
    {
        Teardown();
        Owner.Destroy();
    }

    public override void OnDestroy() => Teardown();

    void AssignReveal(bool onDemand)
    {
        var rows = TopRows.Of(m_entries, static entry => entry.Top, MathF.Max(m_settings.RowTolerance, 0));
        float stagger = onDemand ? 0 : MathF.Max(m_settings.RowStagger, 0);
        for (int row = 0; row < rows.Count; row++)
        {
            foreach (var entry in rows[row]) (entry.Row, entry.RevealAt) = (row, onDemand ? Never : stagger * row);
        }

        // Three rows with a stagger of 0.18 and a fade of 0.25 take 0.18 * 2 + 0.25 = 0.61
        // seconds.
        RevealSeconds = stagger * Math.Max(rows.Count - 1, 0) + FadeIn;
    }

    void Shine(Entry entry, float pulse)
    {
        bool sparkles = m_time >= entry.RevealAt && m_time < entry.ReleaseAt;
        // Particles are started and stopped only when the state changes, not on every frame.
        if (sparkles && !entry.Sparkles) entry.Glow.PlayParticles();
        if (!sparkles && entry.Sparkles) entry.Glow.StopParticles();
        entry.Sparkles = sparkles;
        float shown = Mathx.SmoothStep((m_time - entry.RevealAt) / FadeIn);
        float gone = Mathx.SmoothStep((m_time - entry.ReleaseAt) / FadeOut);
        // With a PulseAmount of 0.1 the pulse runs from 0.9 to 1.1, so a fully shown glow moves
        // between 0.9 and the limit of 1.
        entry.Glow.Set(Math.Clamp(pulse * shown * (1 - gone), 0, 1));
    }

    void Drop(int index)
    {
        if (m_entries[index].Glow != null) m_entries[index].Glow.Hide();
        m_entries.RemoveAt(index);
    }

    /// <summary>
    /// Reached from both Finish and OnDestroy; a repeated run finds the list empty.
    /// </summary>
    void Teardown()
    {
        m_running = false;
        while (m_entries.Count > 0) Drop(m_entries.Count - 1);
    }

    sealed record Entry(Obstacle Obstacle, ObstacleGlow Glow, float Top)
    {
        public int Row { get; set; }

        public float RevealAt { get; set; }

        public float ReleaseAt { get; set; } = Never;

        public bool Sparkles { get; set; }
    }
}
