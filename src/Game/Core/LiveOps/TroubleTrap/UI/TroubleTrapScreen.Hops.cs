using System.Collections;
using System.Numerics;
using Core.LiveOps.Traps;
using Engine.Loop;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.TroubleTrap;

/// <summary>For each win the crowd hops on. Those who stay behind jump into the water, and their stone goes under.</summary>
public sealed partial class TroubleTrapScreen
{
    const float AnimationStartDelay = 0.75f, HopDuration = 0.35f, JumpHeight = 350;
    const float DelayBetweenAvatars = 0.03f, DelayAfterSelfHop = 0.45f, DelayBeforeFailStart = 0.5f;
    const float SinkDistance = 143, SinkDuration = 0.8f, SinkEndDelay = 0.4f, DelayAfterSinks = 1.69f, DelayWithoutSinks = 0.2f;
    const float LevelTextAnimDuration = 0.2f, PlayersTextAnimDuration = 0.5f;

    [Authored] Feedback? m_arrivalFeedback;

    bool m_choreoRunning;

    IEnumerator PlayProgressAnimations(int from, int to, bool selfFails)
    {
        m_choreoRunning = true;
        for (int step = from; step < to; step++) yield return PlayOneHop(step, step + 1, selfFails);
        m_choreoRunning = false;
    }

    IEnumerator PlayOneHop(int prev, int cur, bool selfFails)
    {
        var (entries, source, target) = (Feature.GetStepEntries(prev, cur), GetStation(prev), GetStation(cur));
        BuildAvatars(entries, prev);
        SetTexts(prev);
        var survives = m_views.Index()
            .ToLookup(view => entries[view.Index] is { IsPlayer: false } bot ? bot.IsAliveAt(cur) : !selfFails);
        yield return Wait.RealSeconds(AnimationStartDelay);

        if (!selfFails) StartRoutine(CountText(m_levelText, prev, cur, Feature.RequiredWins, LevelTextAnimDuration, delay: 0));
        StartRoutine(
            CountText(m_playersText, Feature.GetRemainingPlayers(prev), Feature.GetRemainingPlayers(cur), Feature.LobbySize,
            PlayersTextAnimDuration, delay: HopDuration));
        foreach (var (slot, (index, view)) in survives[true].Index())
        {
            bool isPlayer = entries[index].IsPlayer;
            view.PlayHopTo(target.PickAnchor(slot), JumpHeight, HopDuration, isPlayer ? () => OnPlayerLanded(cur) : null);
            yield return Wait.RealSeconds(isPlayer ? DelayAfterSelfHop : DelayBetweenAvatars);
        }

        yield return Wait.RealSeconds(HopDuration);
        target.Trigger(TroubleTrapStation.JumpOn);
        yield return Wait.RealSeconds(DelayBeforeFailStart);

        foreach (var (slot, (_, view)) in survives[false].Index())
        {
            view.Order = m_views.Count + slot;
            TrapAvatarView.SortByOrder(m_views);
            view.PlaySink(
                source.PickAnchor(slot, fail: true), JumpHeight / 2, HopDuration, SinkDistance, SinkDuration, SinkEndDelay);
            yield return Wait.RealSeconds(DelayBetweenAvatars);
        }

        if (source != target) source.Trigger(TroubleTrapStation.JumpOff);
        yield return Wait.RealSeconds(survives[false].Any() ? DelayAfterSinks : DelayWithoutSinks);
    }

    void OnPlayerLanded(int progress)
    {
        GetStation(progress).Welcome();
        if (progress >= Feature.RequiredWins) m_arrivalFeedback?.Play();
    }

    static IEnumerator CountText(Text text, int from, int to, int total, float duration, float delay)
    {
        if (from == to) yield break;
        yield return Wait.RealSeconds(delay);
        for (float t = 0; t < 1; t += Time.UnscaledDelta / duration)
        {
            SetCount(text, (int)MathF.Round(float.Lerp(from, to, 1 - (1 - t) * (1 - t))), total);
            text.Owner.LocalScale = new Vector3(1 + 0.1f * MathF.Sin(MathF.PI * t));
            yield return null;
        }

        SetCount(text, to, total);
        text.Owner.LocalScale = Vector3.One;
    }
}
