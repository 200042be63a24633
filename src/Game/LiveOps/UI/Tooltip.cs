using System.Numerics;
using Core.Economy;
using Core.UI;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps;

/// <summary>A screen's bubble that shows rewards or a sentence above what was tapped. A tap anywhere closes it.</summary>
public sealed class Tooltip : Component
{
    const float LeastStepSquared = 0.01f;

    /// <summary>The bubble; its origin is the tip of the tail.</summary>
    [Authored] Rect m_view = null!;

    [Authored] Rect m_body = null!;
    [Authored] Button m_backdropButton = null!;
    [Authored] Text m_text = null!;

    /// <summary>Rewards beyond these aren't shown.</summary>
    [Authored] List<UIRewardItem> m_slots = [];

    [Authored] List<Text> m_labels = [];
    [Authored] float m_slotWidth = 160, m_padding = 30, m_height = 200, m_labelHeight = 44, m_textWidth = 560;

    /// <summary>The bubble stays within this distance of the middle of the screen.</summary>
    [Authored] float m_reach = 520;

    [Authored] float m_showDuration = 0.2f;
    [Authored] JTEase m_showEase = JTEase.OutBack;

    TweenHandle m_scaleTween;
    Rect? m_anchor;

    /// <summary>How far the bubble's middle would be to the right of the tip, if there was room.</summary>
    float m_shift;

    public bool IsShown => m_view.Owner.ActiveSelf;

    public override void OnCreate() => m_backdropButton.Clicked.Add(Hide);

    public override void OnDisable() => Hide();

    /// <summary>What it points at moves when the window is resized.</summary>
    public override void OnLateUpdate()
    {
        if (!IsShown || m_anchor == null) return;
        if (Vector3.DistanceSquared(m_view.Owner.Position, m_anchor.Owner.Position) > LeastStepSquared) PointAt(m_anchor);
    }

    /// <param name="labels">One below each reward, as far as there are any.</param>
    public void Show(Rect anchor, IReadOnlyList<Reward>? rewards, IReadOnlyList<string>? labels = null)
    {
        if (rewards is not { Count: > 0 }) return;
        int count = Math.Min(rewards.Count, m_slots.Count);
        float labelHeight = labels is { Count: > 0 } ? m_labelHeight : 0;
        ShowSlots(count, labels?.Count ?? 0);
        for (int i = 0; i < count; i++)
        {
            m_slots[i].SetData(rewards[i]);
            m_slots[i].Get<Rect>()!.AnchoredPosition = new Vector2((i - (count - 1) / 2f) * m_slotWidth, labelHeight / 2);
            if (i < labels?.Count) m_labels[i].Value = labels[i];
        }

        Present(anchor, new Vector2(count * m_slotWidth + 2 * m_padding, m_height + labelHeight), shift: 0);
    }

    public void ShowText(Rect anchor, string? text, bool extendRight)
    {
        if (string.IsNullOrEmpty(text)) return;
        ShowSlots(0, 0);
        m_text.Value = text;
        Present(anchor, new Vector2(m_textWidth, m_height), (extendRight ? 1 : -1) * m_textWidth / 4);
    }

    public void Hide()
    {
        m_scaleTween.Kill();
        PastLook.Keep(m_view.Owner);
        m_view.Owner.SetActive(false);
        m_backdropButton.Owner.SetActive(false);
    }

    void ShowSlots(int count, int labelCount)
    {
        m_text.Owner.SetActive(count == 0);
        for (int i = 0; i < m_slots.Count; i++)
        {
            m_slots[i].Owner.SetActive(i < count);
            m_labels[i].Owner.SetActive(i < labelCount);
        }
    }

    void Present(Rect anchor, Vector2 size, float shift)
    {
        (m_anchor, m_shift, m_body.SizeDelta) = (anchor, shift, size);
        PointAt(anchor);

        m_backdropButton.Owner.SetActive(true);
        m_view.Owner.SetActive(true);
        m_scaleTween.Kill();
        m_view.Owner.LocalScale = Vector3.Zero;
        m_scaleTween = m_view.Owner.JTScale(Vector3.One, m_showDuration, m_showEase);
    }

    void PointAt(Rect anchor)
    {
        m_view.Owner.Position = anchor.Owner.Position;
        float tip = m_view.Owner.LocalPosition.X, room = MathF.Max(0, m_reach - m_body.SizeDelta.X / 2);
        m_body.AnchoredPosition = m_body.AnchoredPosition with { X = Math.Clamp(tip + m_shift, -room, room) - tip };
    }
}
