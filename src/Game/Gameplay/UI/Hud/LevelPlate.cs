using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.Gameplay.UI;

/// <summary>The plate at the top of the HUD: the level's number and, where it has several stages, a dot for each.</summary>
public sealed class LevelPlate : Component
{
    readonly List<Image> m_dots = [];

    [Authored] LocalizedText m_header = null!;
    [Authored] Rect m_stages = null!;
    [Authored] Image m_dot = null!;
    [Authored] Sprite m_doneSprite = null!;
    [Authored] Sprite m_nowSprite = null!;
    [Authored] Sprite m_nextSprite = null!;
    [Authored] float m_dotDistance = 62;
    [Authored] Feedback? m_clearedFeedback;

    /// <summary>How much taller the plate is with the dots.</summary>
    [Authored] float m_stagesHeight = 36;

    [Authored] float m_fadeSeconds = 0.15f;

    LevelController? m_controller;
    Level? m_level;
    float m_plainHeight;

    public override void OnCreate() => m_plainHeight = Get<Rect>()!.Height;

    /// <summary>
    /// Shows the number of the built level, not the player's, which advances while the win is still being celebrated.
    /// </summary>
    public override void OnLateUpdate()
    {
        var group = Get<CanvasGroup>()!;
        group.Alpha = Mathx.MoveTowards(group.Alpha, OverLevelPlate.IsAnySeen ? 0 : 1, Time.UnscaledDelta / m_fadeSeconds);
        var controller = LevelController.Instance;
        if (controller == null || controller.CurrentLevel == null || ReferenceEquals(controller.CurrentLevel, m_level)) return;
        m_level = controller.CurrentLevel;
        Follow(controller);
        m_header.SetVariable("n", controller.Level);
        BuildDots(controller.StageCount);
        ShowStage(controller.CurrentStage, controller.StageCount);
    }

    public override void OnDestroy() => Follow(null);

    void Follow(LevelController? controller)
    {
        if (m_controller != null)
        {
            m_controller.StageCleared -= OnStageCleared;
            m_controller.StageChanged -= OnStageChanged;
        }

        m_controller = controller;
        if (m_controller == null) return;
        m_controller.StageCleared += OnStageCleared;
        m_controller.StageChanged += OnStageChanged;
    }

    void BuildDots(int count)
    {
        m_stages.Owner.SetActive(count > 1);
        Get<Rect>()!.Height = m_plainHeight + (count > 1 ? m_stagesHeight : 0);
        m_stages.Width = (count - 1) * m_dotDistance;
        while (m_dots.Count < count) m_dots.Add(m_dot.Owner.Clone(m_stages.Owner).Get<Image>()!);
        for (int i = 0; i < m_dots.Count; i++)
        {
            m_dots[i].Owner.SetActive(i < count);
            m_dots[i].Rect.AnchoredPosition = new Vector2(i * m_dotDistance - m_stages.Width / 2, 0);
        }
    }

    void ShowStage(int stage, int count)
    {
        for (int i = 0; i < count; i++)
            m_dots[i].Sprite = i + 1 < stage ? m_doneSprite : i + 1 == stage ? m_nowSprite : m_nextSprite;
    }

    void OnStageCleared(int stage)
    {
        if (!m_stages.Owner.ActiveSelf || stage > m_dots.Count) return;
        m_dots[stage - 1].Sprite = m_doneSprite;
        Swell(m_dots[stage - 1].Owner, 2.2f);
        m_clearedFeedback?.Play();
    }

    void OnStageChanged(int stage, int count)
    {
        if (count > m_dots.Count) return;
        ShowStage(stage, count);
        Swell(m_dots[stage - 1].Owner, 1.8f);
    }

    static void Swell(SceneObject dot, float scale)
    {
        dot.LocalScale = new Vector3(scale);
        dot.JTScale(Vector3.One, 0.4f, JTEase.OutBack);
    }
}
