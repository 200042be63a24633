using Engine.UI;

namespace Core.UI;

/// <summary>
/// How a popup leaves while its icon flies off: some of its content is hidden at once, the rest animates out, and touches go
/// through. <see cref="Restore"/> resets the popup for its next showing.
/// </summary>
public sealed class StagedExit
{
    readonly EffectRuns m_runs = new();
    readonly List<SceneObject> m_hidden = [];
    GraphicAlphaAnimation? m_fade;
    AnimationBase? m_move;
    CanvasGroup? m_input;
    bool m_fadeCaughtTouches;

    /// <param name="input">Takes no touches during the exit.</param>
    /// <returns>False if the exit was cut short by <see cref="Restore"/>.</returns>
    public async Promise<bool> PlayAsync(
        IReadOnlyList<SceneObject> hide, GraphicAlphaAnimation? fade,
        AnimationBase? move = null, CanvasGroup? input = null, float delay = 0)
    {
        Restore();
        int run = m_runs.Next();
        if (!await m_runs.WaitAsync(run, delay)) return false;

        (m_fade, m_move, m_input) = (fade, move, input);
        m_hidden.AddRange(hide.Where(static part => part != null && part.ActiveSelf));
        foreach (var part in m_hidden)
        {
            PastLook.Keep(part);
            part.SetActive(false);
        }

        if (input != null) input.BlocksTouches = false;
        if (fade != null && fade.Target != null)
            (m_fadeCaughtTouches, fade.Target.CatchesTouches) = (fade.Target.CatchesTouches, false);
        return await m_runs.WaitAsync(run, Math.Max(PlayOut(fade), PlayOut(move)));
    }

    public void Restore()
    {
        m_runs.Next();
        foreach (var part in m_hidden)
        {
            if (part != null) part.SetActive(true);
        }

        m_hidden.Clear();
        if (m_input != null) m_input.BlocksTouches = true;
        if (m_move != null) m_move.CurrentTween.Kill();
        if (m_fade != null)
        {
            m_fade.CurrentTween.Kill();
            m_fade.SetState(isIn: true, notify: false);
            if (m_fade.Target != null) m_fade.Target.CatchesTouches = m_fadeCaughtTouches;
        }

        (m_fade, m_move, m_input) = (null, null, null);
    }

    /// <returns>The seconds until it is over.</returns>
    static float PlayOut(AnimationBase? animation)
    {
        if (animation == null) return 0;
        animation.AnimateOut();
        return animation.OutDelay + animation.GetOutDuration();
    }
}
