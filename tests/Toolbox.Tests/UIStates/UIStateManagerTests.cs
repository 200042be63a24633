/*
 * Tests the UIStateManager stack, which decides from the pushed states which screens are visible.
 * The constructor makes a manager and three identities, X, Y and Z, each with an inactive screen;
 * State wraps one of them in a new UIState, and Screens lists the visible ones. Most checks read
 * Screens or Stack right after a push or removal, without running a frame, while the animation
 * test steps through frames. Listeners and components on the screens also push states themselves,
 * to test changes made in the middle of a change.
 */
using Engine.Content;
using Engine.Loop;
using Foundation.Tests.Tweening;
using Foundation.Tweening;
using Foundation.UIStates;

namespace Toolbox.Tests.UIStates;

public sealed class UIStateManagerTests : TweenTest
{
    readonly UIStateManager m_manager;
    readonly Dictionary<string, UIIdentity> m_identities = [];
    int m_states;

    public UIStateManagerTests()
    {
        m_manager = DataAsset.Create<UIStateManager>();
        m_manager.PrepareSingletonInstance();
        foreach (string name in new[] { "X", "Y", "Z" })
        {
            var identity = m_identities[name] = DataAsset.Create<UIIdentity>(name);
            var screen = new SceneObject(name);
            screen.SetActive(false);
            var owner = screen.Add<UIIdentityOwner>();
            owner.IdentityAsset = identity;
            // Links the identity to its still inactive screen, as several tests use identity.Owner
            // before anything is shown.
            owner.UpdateOwner();
        }
    }

    /// <summary>
    /// Names come in the order of the dictionary, X, Y, Z, and not in stack order, so "X, -Y, X"
    /// gives "XY".
    /// </summary>
    string Screens => string.Concat(
        m_identities.Values.Where(static i => i.Owner != null && i.Owner.Owner.IsActive).Select(static i => i.Name));

    public override void Dispose()
    {
        m_manager.DestroyNow();
        base.Dispose();
    }

    [Theory]
    [InlineData("X, Y", "XY")]                    // beside what is there
    [InlineData("X, -Y", "Y")]
    [InlineData("X, Y, -Z", "XZ")]                // hides only the one below
    [InlineData("X, Y, --Z", "Z")]
    [InlineData("X, --Y, Z", "YZ")]
    [InlineData("X, -Y, X", "XY")]                // hidden by one state, listed again by a higher one
    public void The_highest_state_that_touches_a_screen_decides(string pushes, string expected)
    {
        // The number of dashes becomes the PushMode: none leaves the states below alone, one hides
        // the state directly below and two hide all below. In "X, Y, -Z" only Y goes, which leaves
        // "XZ". State makes a new state for each name, so the second X in "X, -Y, X" is not
        // refused as a duplicate.
        foreach (string name in pushes.Split(", "))
            m_manager.PushState(State(name.Trim('-')), (PushMode)name.Count(static c => c == '-'));
        Assert.Equal(expected, Screens);
        m_manager.RemoveAllStates();
        Assert.Equal("", Screens);
    }

    [Fact]
    public void A_state_stands_on_the_stack_once()
    {
        var (x, y) = (State("X"), State("Y"));
        m_manager.PushState(x, PushMode.Additive);
        m_manager.PushState(x, PushMode.Additive);
        m_manager.PushState(y, PushMode.Additive);
        m_manager.PushState(x, PushMode.Additive);
        // Both repeated pushes of x are refused with a message, one for being on top and one for
        // being further down; neither moves x.
        Assert.Equal([x, y], m_manager.Stack.Select(static frame => frame.State));
        Assert.Collection(TakeProblems(),
            static p => Assert.EndsWith("already on top", p, StringComparison.Ordinal),
            static p => Assert.EndsWith("already in stack", p, StringComparison.Ordinal));
        // The wait starts while x is still on the stack. No frame runs before Notes is read, so
        // the exit must complete during the removal.
        m_manager.WaitForExitAsync(x).ContinueWith(() => Notes.Add("gone"));
        m_manager.RemoveAllStateBefore(y);
        Assert.Equal("Y", Screens);
        Assert.Equal(["gone"], Notes);
    }

    [Fact]
    public void An_asset_that_was_read_twice_is_one_state()
    {
        var x = State("X");
        x.Push(PushMode.Additive);
        // This asset shares nothing with x but the name, so the name is what leads Original,
        // IsOpen and Pop to the open state.
        var copy = DataAsset.Create<UIState>(x.Name);
        Assert.Equal((true, x), (copy.IsOpen, copy.Original));
        copy.Pop();
        Assert.Equal("", Screens);
    }

    [Fact]
    public void A_state_whose_screen_cannot_be_made_is_refused()
    {
        var state = State("X");
        state.Identities.Add(DataAsset.Create<UIIdentity>("Lost"));
        // X could be shown, but the second identity has neither a screen nor a template at hand.
        // The state is refused as a whole and nothing stays on the stack.
        state.Identities[1].PrefabReference = new TemplateReference("ui/lost");
        state.Enter();
        Assert.Empty(m_manager.Stack);
        Assert.Contains("has remote dependencies that are not instantly available.", TakeProblems()[1]);
    }

    [Fact]
    public void A_screen_that_opens_another_when_it_wakes_up_gets_it()
    {
        var y = State("Y");
        // The screen is inactive, so OnEnable waits until X is shown, when Other is already set.
        // Its push then arrives while the manager is still handling the first one.
        m_identities["X"].Owner!.Owner.Add<OpensAnother>().Other = y;
        State("X").Push(PushMode.Additive);
        Assert.Equal("XY", Screens);
    }

    [Fact]
    public void Listeners_get_what_was_handed_over_and_may_change_the_stack()
    {
        var y = State("Y");
        // Showing X reads the parameter and pushes Y with HideLast, which hides X again from
        // within its own show event; hence "menu" before "hidden". The parameter lasts for that
        // push and is gone afterwards.
        m_identities["X"].Owner!.OnShow += () =>
        {
            Notes.Add(UIStateManager.GetParameter<string>("from"));
            m_manager.PushState(y, PushMode.HideLast);
        };
        m_identities["X"].Owner!.OnHide += () => Notes.Add("hidden");
        UIStateManager.SetParameter("from", "menu");
        m_manager.PushState(State("X"), PushMode.Additive);
        Assert.Equal(["menu", "hidden"], Notes);
        Assert.Equal("Y", Screens);
        Assert.False(UIStateManager.TryGetParameter<string>("from", out _));
    }

    [Fact]
    public void Listeners_that_never_agree_are_stopped()
    {
        var states = new[] { State("X"), State("Y") };
        for (int i = 0; i < 2; i++)
        {
            // Declared inside the loop so that each listener keeps its own value; i itself is
            // shared and would be 2 by the time they run. Showing X removes X and pushes Y,
            // showing Y does the reverse, so the stack would never settle.
            int other = 1 - i;
            m_identities[i == 0 ? "X" : "Y"].Owner!.OnShow += () =>
            {
                m_manager.RemoveState(states[1 - other]);
                m_manager.PushState(states[other], PushMode.Additive);
            };
        }

        var error = Assert.Throws<InvalidOperationException>(() => m_manager.PushState(states[0], PushMode.Additive));
        Assert.Equal("Max commit iterations reached (4), possible infinite loop", error.Message);
    }

    [Fact]
    public void Only_the_last_wish_is_carried_through()
    {
        var identity = m_identities["X"];
        // The screen is to be destroyed once hidden, so a hide that was called off but still ran
        // to its end would destroy a screen that is wanted again.
        identity.ReleaseOnHide = ReleaseMode.ReleaseOnHide;
        var screen = identity.Owner!.Owner;
        var animation = screen.Add<LocalScaleAnimation>();
        (animation.Target, animation.InDuration, animation.OutDuration) = (screen, 4 * Frame, 4 * Frame);
        screen.Add<AnimationGroup>();
        var x = State("X");
        m_manager.PushState(x, PushMode.Additive);
        // Two of four frames into showing, the state is removed; one frame into hiding, it is
        // pushed again. The ten frames that follow are enough for any leftover animation to
        // finish.
        RunFrames(2);
        m_manager.RemoveState(x);
        RunFrames(1);
        m_manager.PushState(x, PushMode.Additive);
        RunFrames(10);
        Assert.Equal("X", Screens);
        m_manager.RemoveState(x);
        // Three of the four hiding frames leave the screen up; after six it is gone.
        RunFrames(3);
        Assert.Equal("X", Screens);
        RunFrames(3);
        // Nothing sets the local variable to null; a destroyed object compares equal to null.
        Assert.True(screen == null && identity.Owner == null);
    }

    [Fact]
    public void A_screen_is_made_when_it_is_first_shown()
    {
        // Set before Connect, and put back in the finally block because it is static and would
        // reach other tests. The two files refer to each other: the identity names its template,
        // and the template names the identity it belongs to.
        App.ContentFolder = Directory.CreateTempSubdirectory("toys-").FullName;
        try
        {
            ContentModule.Connect();
            File.WriteAllText(Path.Combine(App.ContentFolder, "Shop.xml"),
                """<Object active="false"><UIIdentityOwner identityAsset="ShopIdentity"/></Object>""");
            File.WriteAllText(Path.Combine(App.ContentFolder, "ShopIdentity.xml"),
                """<UIIdentity prefabReference="Shop" releaseOnHide="ReleaseOnHide"/>""");
            var shop = Assets.Load<UIIdentity>("ShopIdentity");
            var state = DataAsset.Create<UIState>("Shop");
            state.Identities.Add(shop);
            m_manager.PushState(state, PushMode.Additive);
            Assert.True(m_manager.IsIdentityOpen(shop) && shop.Owner!.IsVisible);
            m_manager.PopState();
            // With no animation on the screen, it is released within PopState.
            Assert.Null(shop.Owner);
        }
        finally
        {
            Directory.Delete(App.ContentFolder, recursive: true);
            App.ContentFolder = "";
        }
    }

    [Fact]
    public void States_that_ask_for_it_are_reported()
    {
        var events = AnalyticsTest.StartAnalytics();
        DataAsset.Create<UIAnalyticsService>().PrepareSingletonInstance();
        m_manager.OnLateCreate();
        // The first round must add no event, so the two events expected below come from the
        // second.
        foreach (bool isReported in new[] { false, true })
        {
            var state = State("X");
            state.SendAnalytics = isReported;
            m_manager.PushState(state, PushMode.HideLast);
            m_manager.RemoveState(state);
        }

        Assert.Equal(["ui_show", "ui_hide"], events.Select(static evt => evt.event_name));
    }

    UIState State(string identity)
    {
        // Counting up keeps the names apart, since two states of one name are treated as the same
        // state.
        var state = DataAsset.Create<UIState>($"State{++m_states}");
        state.Identities.Add(m_identities[identity]);
        return state;
    }

    sealed class OpensAnother : Component
    {
        public UIState Other { get; set; } = null!;

        public override void OnEnable() => Other.Push(PushMode.Additive);
    }
}
