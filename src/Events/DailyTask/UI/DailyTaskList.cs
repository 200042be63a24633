using System.Numerics;
using Engine.UI;

namespace Core.LiveOps.DailyTask;

/// <summary>The rows of one stage. Claimed tasks sink to the bottom.</summary>
public sealed class DailyTaskList : Component
{
    /// <summary>In the order of the stage's tasks, wherever they are shown.</summary>
    readonly List<DailyTaskTaskRow> m_rows = [];

    readonly List<TweenHandle> m_reorderTweens = [];

    [Authored] SceneObject m_taskRowPrefab = null!;
    [Authored] float m_rowPitch = 190, m_unlockDelay = 0.35f, m_unlockRowStagger = 0.12f, m_reorderDuration = 0.35f;
    [Authored] JTEase m_reorderEase = JTEase.InOutQuad;

    DailyTaskStage? m_stage;

    public event Action<DailyTaskTaskRow>? ClaimStarted;

    public override void OnDisable() => m_stage = null;

    /// <summary>The rows of the stage that is shown already keep their places.</summary>
    public void Show(DailyTaskStage? stage)
    {
        if (stage == m_stage && stage != null)
        {
            foreach (var row in m_rows) row.Bind(row.Task);
            return;
        }

        if (m_stage != null) PastLook.Keep(Owner);
        m_stage = stage;
        StopReorder();
        foreach (var row in m_rows) row.Owner.Destroy();
        m_rows.Clear();
        foreach (var task in stage?.Tasks ?? [])
        {
            var row = m_taskRowPrefab.Clone(Owner).Get<DailyTaskTaskRow>()!;
            row.Owner.Name = $"Task{m_rows.Count + 1}";
            row.ClaimStarted += claimed => Listeners.Notify(ClaimStarted, claimed);
            row.Bind(task);
            m_rows.Add(row);
        }

        var rect = Get<Rect>()!;
        rect.SizeDelta = rect.SizeDelta with { Y = m_rows.Count * m_rowPitch };
        foreach (var (row, place) in Places()) row.AnchoredPosition = place;
    }

    /// <summary>Counted from the top, as the rows stand while none is moving.</summary>
    public int PlaceOf(DailyTaskTaskRow row) => (int)(-row.Get<Rect>()!.AnchoredPosition.Y / m_rowPitch);

    public Promise AnimateReorderAsync()
    {
        StopReorder();
        foreach (var (row, place) in Places()) m_reorderTweens.Add(row.JTAnchoredPos(place, m_reorderDuration, m_reorderEase));
        return Promise.Wait(m_reorderDuration);
    }

    public Promise PlayUnlockAsync() =>
        Promise.WhenAll([.. m_rows.Select((row, index) => row.PlayUnlockAsync(m_unlockDelay + m_unlockRowStagger * index))]);

    IEnumerable<(Rect Row, Vector2 Place)> Places() =>
        m_rows.OrderBy(static row => DailyTaskService.Instance.IsTaskClaimed(row.Task.Id))
        .Select((row, index) => (row.Get<Rect>()!, new Vector2(0, -(index + 0.5f) * m_rowPitch)));

    void StopReorder()
    {
        foreach (var tween in m_reorderTweens) tween.Kill();
        m_reorderTweens.Clear();
    }
}
