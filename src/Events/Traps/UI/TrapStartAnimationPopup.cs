using System.Numerics;
using Core.UI;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Feedbacks;

namespace Core.LiveOps.Traps;

/// <summary>
/// The lobby gathers: faces pop in while a counter climbs. One tap skips that, the next opens the event's screen.
/// </summary>
public abstract class TrapStartAnimationPopup<T> : LiveOpsPopup<T> where T : Service<T>, ITrapEvent
{
    const float ProfileStartDelay = 0.5f, ProfilePopDuration = 0.35f, ProfileStagger = 0.075f;
    const int OrdersPerSlot = 8;

    readonly List<(SceneObject Slot, Vector3 BaseScale)> m_slots = [];

    [Authored] Text m_countText = null!;
    [Authored] SceneObject m_profilesRoot = null!, m_tapToContinue = null!;
    [Authored] Button m_tapButton = null!;
    [Authored] Feedback? m_popFeedback;

    float m_time;
    int m_shownCount;
    bool m_skipped;

    float PopPhase => m_slots.Count * ProfileStagger;
    bool IsEntered => m_time >= PopPhase + ProfilePopDuration;

    public override void OnCreate()
    {
        TroubleTrapClickSurface.Ensure(m_tapButton);
        m_tapButton.Clicked.Add(OnTapped);
        TroubleTrapSpriteScale.Heal(m_profilesRoot);
        foreach (var slot in m_profilesRoot.Children)
        {
            m_slots.Add((slot, slot.LocalScale));
            TroubleTrapSpriteScale.ConvertSlotPhotoToUGUI(slot, photoScale: 1);
        }
    }

    public override void OnUpdate()
    {
        if (!IsEntered) ShowAt(m_time + Time.UnscaledDelta);
    }

    /// <summary>For the slots in their order; the player's comes first.</summary>
    protected abstract IEnumerable<(int Icon, int Frame)> Faces();

    /// <summary>Opens the event's screen in front of the popup, which then fades out.</summary>
    protected abstract void Continue();

    protected override void OnOpen()
    {
        base.OnOpen();
        Feature.NotifyMatchmakingOpened();
        int baseOrder = (m_profilesRoot.TryGet(out Canvas? canvas) ? canvas.Order : 0) + 1;
        foreach (var (index, ((slot, _), face)) in m_slots.Zip(Faces()).Index())
        {
            TroubleTrapSpriteScale.MakeSlotAtomic(slot, baseOrder + OrdersPerSlot * index);
            AssignPhoto(slot, face.Icon, face.Frame);
        }

        (m_skipped, m_shownCount, m_time) = (false, -1, -ProfileStartDelay);
        ShowAt(m_time);
    }

    static void AssignPhoto(SceneObject slot, int icon, int frame)
    {
        var pictures = AssetResourceManager.Instance;
        if (pictures == null || pictures.ProfileIconCount == 0) return;
        var photo = pictures.GetProfileIcon(icon % pictures.ProfileIconCount);
        if (slot.TryGet(out AvatarView? view)) view.ShowWrapped(icon, frame);
        else if (slot.TryGet(out TroubleTrapSlotPhoto? converted))
        {
            converted.SetSprite(photo);
            converted.SetFrame(pictures.GetProfileFrame(frame % Math.Max(1, pictures.ProfileFrameCount)));
        }
        else if (TroubleTrapSpriteScale.FindPhotoRenderer(slot) is var sprite && sprite != null) sprite.Sprite = photo;
    }

    void OnTapped()
    {
        if (!IsEntered)
        {
            m_skipped = true;
            ShowAt(PopPhase + ProfilePopDuration);
            return;
        }

        Feature.NotifyMatchmakingClosed(!m_skipped);
        Continue();
        Close();
    }

    void ShowAt(float time)
    {
        if (time > 0 && time < PopPhase && (int)(time / ProfileStagger) != (int)(m_time / ProfileStagger)) m_popFeedback?.Play();
        m_time = time;
        for (int i = 0; i < m_slots.Count; i++)
        {
            float q = Math.Clamp((time - i * ProfileStagger) / ProfilePopDuration, 0, 1) - 1;
            m_slots[i].Slot.LocalScale = m_slots[i].BaseScale * (1 + 2.70158f * q * q * q + 1.70158f * q * q);
        }

        float t = Math.Clamp(time / PopPhase, 0, 1);
        int count = (int)MathF.Round(t * Feature.LobbySize);
        if (count != m_shownCount) m_countText.Value = $"{m_shownCount = count}/{Feature.LobbySize}";
        m_countText.Owner.LocalScale = new Vector3(1 + 0.06f * MathF.Sin(3 * MathF.PI * t));
        m_tapToContinue.SetActive(IsEntered);
    }
}
