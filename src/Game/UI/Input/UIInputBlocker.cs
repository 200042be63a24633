namespace Core.UI;

/// <summary>
/// Blocks all touches while a block is held: <c>using (UIInputBlocker.Instance.Block())</c>.
/// </summary>
public sealed class UIInputBlocker : SingletonBehaviour<UIInputBlocker>
{
    /// <summary>An invisible graphic over the whole window.</summary>
    [Authored] SceneObject? m_catcher;

    readonly ReferenceCountedBlocker m_blocker;

    public UIInputBlocker() => m_blocker = new ReferenceCountedBlocker("blocker-ui", () => Catch(true), () => Catch(false));

    public bool IsBlocked => m_blocker.IsBlocked;

    public override void OnCreate()
    {
        if (SetupInstance(persistOnLoad: true)) Catch(IsBlocked);
    }

    public ReferenceCountedBlocker.Disposable Block() => m_blocker.Block();

    public ReferenceCountedBlocker.BlockerState Save() => m_blocker.Save();

    /// <summary>Frees the input until the returned state is disposed, regardless of current blocks.</summary>
    public ReferenceCountedBlocker.BlockerState SaveAndReset()
    {
        var state = m_blocker.Save();
        m_blocker.Reset(state);
        return state;
    }

    public void Reset(in ReferenceCountedBlocker.BlockerState state) => m_blocker.Reset(state);

    public void Restore(in ReferenceCountedBlocker.BlockerState state) => m_blocker.Restore(state);

    void Catch(bool isOn)
    {
        if (m_catcher != null) m_catcher.SetActive(isOn);
    }
}
