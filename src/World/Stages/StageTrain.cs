using System.Numerics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// The stages of a level in a row: the first stands where the level is played, each next one to the left of the one before.
/// Where both stand on vehicles, a chain links the two.
/// </summary>
public sealed class StageTrain
{
    /// <summary>Spacing of unchained stages until the real one has been measured.</summary>
    public const float ParkedSpacing = 60;

    /// <summary>How gently a chain takes up its load: from this share of its slack before it's tight to as much after.</summary>
    const float TowTakeUpBlend = 0.3f;

    readonly Level m_level;
    readonly MultiStageSettings m_settings;

    /// <summary>Distance from each stage to the next.</summary>
    readonly float[] m_spacing;

    /// <summary>Where each stage stands in the row; the values fall to the left.</summary>
    readonly float[] m_x;

    /// <summary>Each links its stage with the next.</summary>
    readonly WagonChain?[] m_chains;

    /// <param name="right">Where the train goes: to the right of the screen.</param>
    public StageTrain(Level level, MultiStageSettings settings, Vector3 right)
    {
        (m_level, m_settings, Right) = (level, settings, right);
        int count = level.StageCount;
        m_spacing = new float[count - 1];
        m_x = new float[count];
        m_chains = new WagonChain?[count - 1];
        var hitches = new (WagonHitch? Front, WagonHitch? Rear)[count];
        for (int i = 0; i < count; i++) hitches[i] = EndHitches(level.StageRoot(i));
        for (int i = 0; i < count - 1; i++) m_spacing[i] = FindSpacing(i, hitches[i].Rear, hitches[i + 1].Front);
        LineUp();
        Place(0);
        HangChains(hitches);
    }

    public Vector3 Right { get; }

    /// <summary>Where the stage in play stands.</summary>
    public Vector3 Origin => m_level.Owner.Position;

    int Last => m_x.Length - 1;

    public WagonChain? ChainAfter(int stage) =>
        stage >= 0 && stage < m_chains.Length && m_chains[stage] != null ? m_chains[stage] : null;

    /// <summary>Sets the spacing of the stages that have no chain.</summary>
    public void SpaceUnchained(float spacing)
    {
        for (int i = 0; i < m_spacing.Length; i++)
        {
            if (ChainAfter(i) == null) m_spacing[i] = spacing;
        }

        LineUp();
    }

    /// <summary>Moves all stages so that this one stands in play; 1.5 is between the second and the third.</summary>
    public void Place(float position)
    {
        float inPlay = StripX(position);
        for (int i = 0; i <= Last; i++) Put(i, Origin + (m_x[i] - inPlay) * Right);
    }

    public void ResetChains()
    {
        foreach (var chain in m_chains)
        {
            if (chain != null) chain.ResetShape();
        }
    }

    /// <summary>Takes the stages before this one away, with their chains.</summary>
    public void Forget(int stage)
    {
        for (int i = 0; i < stage; i++)
        {
            if (m_level.StageRoot(i) != null) m_level.StageRoot(i).Destroy();
            if (m_chains[i] != null) m_chains[i]!.Owner.Destroy();
            m_chains[i] = null;
        }
    }

    /// <summary>The x coordinate in the row of a fractional stage position.</summary>
    public float StripX(float position)
    {
        if (Last == 0) return m_x[0];
        int i = Math.Clamp((int)MathF.Floor(position), 0, Last - 1);
        return m_x[i] + (position - i) * (m_x[i + 1] - m_x[i]);
    }

    void LineUp()
    {
        for (int i = 0; i < m_spacing.Length; i++) m_x[i + 1] = m_x[i] - m_spacing[i];
    }

    void Put(int stage, Vector3 position)
    {
        if (m_level.StageRoot(stage) != null) m_level.StageRoot(stage).Position = position;
    }

    /// <summary>The hooks furthest to the right and to the left of a stage.</summary>
    (WagonHitch? Front, WagonHitch? Rear) EndHitches(SceneObject stage)
    {
        WagonHitch? front = null, rear = null;
        foreach (var hitch in stage.GetAllBelow<WagonHitch>(includeInactive: true))
        {
            if (!hitch.IsValid) continue;
            if (front == null || Vector3.Dot(hitch.FrontPoint - front.FrontPoint, Right) > 0) front = hitch;
            if (rear == null || Vector3.Dot(hitch.RearPoint - rear.RearPoint, Right) < 0) rear = hitch;
        }

        return (front, rear);
    }

    /// <summary>The spacing at which the chain between two vehicles hangs best.</summary>
    float FindSpacing(int stage, WagonHitch? rear, WagonHitch? front)
    {
        if (rear == null || front == null) return ParkedSpacing;
        var fromStage = rear.RearPoint - m_level.StageRoot(stage).Position;
        var fromNext = front.FrontPoint - m_level.StageRoot(stage + 1).Position;
        return WagonChain.Measure(front, rear, m_settings).NeutralSpan - Vector3.Dot(fromStage - fromNext, Right);
    }

    void HangChains((WagonHitch? Front, WagonHitch? Rear)[] hitches)
    {
        var towed = new HashSet<WagonHitch>();
        for (int i = 0; i < m_chains.Length; i++)
        {
            var (front, rear) = (hitches[i + 1].Front, hitches[i].Rear);
            if (front == null || rear == null) continue;
            m_chains[i] = WagonChain.Create(m_level.Owner, $"Chain {i + 2}-{i + 1}", front, rear, m_settings);
            front.SetTowed(true);
            towed.Add(front);
        }

        foreach (var hitch in m_level.Owner.GetAllBelow<WagonHitch>(includeInactive: true)) hitch.SetLead(!towed.Contains(hitch));
        if (towed.Count == 0) return;
        string spacing = string.Join(", ", m_spacing.Select(static value =>
            value.ToString("F2", System.Globalization.CultureInfo.InvariantCulture)));
        Log.Message($"Wagon train: {towed.Count}/{m_chains.Length} stage pairs chained, spacing [{spacing}].");
    }

    /// <summary>
    /// How far a towed stage has come: it waits until the chain is tight, follows, and closes up between the release and the
    /// end.
    /// </summary>
    /// <param name="lead">How far the stage has come that pulls it.</param>
    public static float TowedDistance(float t, float lead, float slack, float releaseStart, float end)
    {
        if (slack <= 0.0001f) return lead;
        float tight = lead / slack;
        if (tight >= 1 + TowTakeUpBlend) tight = 1;
        else if (tight > 1 - TowTakeUpBlend)
        {
            float beyond = tight - (1 - TowTakeUpBlend);
            tight -= beyond * beyond / (4 * TowTakeUpBlend);
        }

        float closed = releaseStart < end ? Mathx.SmoothStep((t - releaseStart) / (end - releaseStart)) : 1;
        return lead - tight * slack * (1 - closed);
    }

    /// <summary>The last stage pulls the others to the left, past the camera.</summary>
    /// <param name="from">The stage that stood in play at first.</param>
    /// <param name="driverTravel">How far the last stage has come since; to the left it is positive.</param>
    public void PlacePulled(int from, float driverTravel, float t, float duration, float[] travel)
    {
        travel[Last] = driverTravel;
        for (int i = Last - 1; i >= 0; i--) travel[i] = TowedDistance(t, travel[i + 1], SlackAfter(i), 0.5f * duration, duration);
        float inPlay = StripX(from);
        for (int i = 0; i <= Last; i++) Put(i, Origin + (m_x[i] - inPlay - travel[i]) * Right);
    }

    /// <summary>
    /// The front of the chained stages pulls with the exit's ease, and the others follow. A stage that isn't chained to the
    /// one that leaves drives in by itself; what is behind it goes with it.
    /// </summary>
    /// <param name="from">The stage that leaves.</param>
    public void Travel(int from, float t, float total, float exitDistance, float enterDistance, float[] travel)
    {
        int front = from;
        while (ChainAfter(front - 1) != null && m_level.StageRoot(front - 1) != null) front--;
        float peak = OvershootPeakTime(m_settings.ExitEase);
        if (peak < 1) total = peak * m_settings.ExitDuration;
        float releaseStart = MathF.Min(0.5f * m_settings.ExitDuration, 0.75f * total);
        float lead = Eased(m_settings.ExitEase, t, m_settings.ExitDuration) * exitDistance;
        for (int i = 0; i <= front; i++) travel[i] = lead;
        for (int i = front + 1; i <= Last; i++)
        {
            if (ChainAfter(i - 1) != null) travel[i] = TowedDistance(t, travel[i - 1], SlackAfter(i - 1), releaseStart, total);
            else if (i == from + 1)
                travel[i] = Eased(m_settings.EnterEase, t - m_settings.EnterDelay, m_settings.EnterDuration) * enterDistance;
            else travel[i] = travel[i - 1];
        }
    }

    public Vector3[] RememberPlaces()
    {
        var places = new Vector3[Last + 1];
        for (int i = 0; i <= Last; i++) places[i] = m_level.StageRoot(i) != null ? m_level.StageRoot(i).Position : default;
        return places;
    }

    public void PlaceMoved(Vector3[] places, float[] travel)
    {
        for (int i = 0; i <= Last; i++) Put(i, places[i] + travel[i] * Right);
    }

    /// <summary>Puts a stage somewhere, and keeps those behind it as far behind as they were.</summary>
    public void MoveFrom(int stage, Vector3 position)
    {
        var way = position - m_level.StageRoot(stage).Position;
        for (int i = stage; i <= Last; i++) Put(i, m_level.StageRoot(i).Position + way);
    }

    /// <summary>When a curve is furthest beyond its end; 1 if it never is.</summary>
    static float OvershootPeakTime(Curve curve)
    {
        const int samples = 64;
        float end = curve.Evaluate(1), most = end, peak = 1;
        for (int i = 0; i < samples; i++)
        {
            float value = curve.Evaluate((float)i / samples);
            if (value > most) (most, peak) = (value, (float)i / samples);
        }

        return most > end + 0.0001f ? peak : 1;
    }

    static float Eased(Curve ease, float t, float duration) => ease.Evaluate(duration > 0 ? Math.Clamp(t / duration, 0, 1) : 1);

    float SlackAfter(int stage)
    {
        var chain = ChainAfter(stage);
        return chain != null ? chain.Geometry.Slack : 0;
    }
}
