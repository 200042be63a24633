using Core.Events;
using Engine.UI;

namespace Core.Gameplay.UI;

/// <summary>The number of balls that the running level has left.</summary>
public sealed class MoveCounterView : Component, IEventHandler<ChangeEvent<int>>
{
    [Authored] IntVariable m_remainingMovesVariable = null!;
    [Authored] Text m_moveText = null!;

    int m_updateHolds;

    /// <summary>The counter that was created last.</summary>
    public static MoveCounterView? Instance { get; private set; }

    public override void OnCreate()
    {
        Instance = this;
        m_remainingMovesVariable.AddValueChangedListener(this);
    }

    public override void OnStart() => UpdateMovesText();

    public override void OnDestroy() => m_remainingMovesVariable.RemoveValueChangedListener(this);

    public void OnEventReceived(ref ChangeEvent<int> evt) => UpdateMovesText();

    public void UpdateMovesText()
    {
        if (m_updateHolds == 0) m_moveText.Value = m_remainingMovesVariable.Value.ToString();
    }

    /// <summary>Keeps the old number while new balls are still flying here. Holds nest.</summary>
    public void HoldUpdates() => m_updateHolds++;

    public void ReleaseUpdates()
    {
        m_updateHolds = Math.Max(m_updateHolds - 1, 0);
        UpdateMovesText();
    }

    [Callable]
    public void OpenShop() => Service.EventManager.SendEvent(new ShopOpenRequestEvent());
}
