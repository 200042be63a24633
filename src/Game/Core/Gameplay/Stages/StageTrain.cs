using System.Numerics;

namespace Core.Gameplay;

/// <summary>
/// The stages of a level in a row: the first stands where the level is played, each next one to the left of the one before.
/// Where both stand on vehicles, a chain links the two.
/// </summary>
public sealed partial class StageTrain
{
    /// <summary>Spacing of unchained stages until the real one has been measured.</summary>
    public const float ParkedSpacing = 60;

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
}
