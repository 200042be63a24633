/*
 * Plays touches and mouse moves into the event system and checks which components are called, in
 * what order and with what movement. Each test builds a tree of patches, hangs listeners on it
 * with Listen, feeds input and runs frames. The listeners write the name of their object and the
 * event into the shared list m_calls, which is then compared as a whole, so an extra call fails a
 * test just as a missing one does. Listeners must be in place before the input is played, as
 * nothing is recorded for them afterwards.
 */
using System.Numerics;
using Engine.Input;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Events;
using Engine.UI.Painting;

namespace Engine.Tests.UI.Events;

public sealed class EventSystemTests : UiTest
{
    readonly List<string> m_calls = [];

    [Fact]
    public void A_tap_goes_to_the_nearest_handler_up_the_tree()
    {
        var button = Patch("button", 100, 100, 200, 100);
        Patch("icon", 10, 10, 50, 50, button);
        Listen<Clicks>(button);
        Listen<Presses>(Root);

        // The point lies on the icon, which handles nothing. Each kind of event climbs on its own
        // from there: the click stops at the button, while down and up pass the button, which has
        // no handler for them, and reach the root.
        Tap(130, 130);

        Assert.Equal(["canvas down", "canvas up", "button click"], m_calls);
    }

    [Fact]
    public void What_is_not_drawn_yet_cannot_be_pressed_and_covers_what_lies_behind()
    {
        Listen<Clicks>(Patch("behind", 0, 0, 100, 100));
        var screen = Box("screen", 0, 0, 500, 500);
        Listen<Clicks>(Patch("button", 0, 0, 100, 100, screen));
        // The first tap reaches neither the button nor the patch behind it, so the unread screen
        // still blocks. The second tap gets through without the test taking the screen off the
        // list.
        UnreadScreens.Add(screen);
        Tap(50, 50);
        Assert.Empty(m_calls);
        Tap(50, 50);
        Assert.Equal(["button click"], m_calls);
    }

    [Fact]
    public void A_press_is_where_the_button_went_down_however_far_the_mouse_moves_within_that_frame()
    {
        Listen<Drags>(Patch("list", 0, 0, 100, 500));
        Listen<Drags>(Patch("neighbour", 100, 0, 100, 500));
        // All three events wait for the same frame. The press at x = 90 lies on the list and the
        // later points on the neighbour, yet the list gets the whole gesture, with one drag of 150
        // - 90 = 60.
        PlayerInput.Report(new InputEvent(InputKind.TouchBegan, Position: new Vector2(90, 50)));
        PlayerInput.Report(new InputEvent(InputKind.TouchMoved, Position: new Vector2(130, 50)));
        PlayerInput.Report(new InputEvent(InputKind.TouchEnded, Position: new Vector2(150, 50)));
        RunFrames(3);
        Assert.Equal(["list begin", "list drag (60, 0)", "list end"], m_calls);
    }

    [Theory]
    [InlineData(Touch.MouseId)]
    [InlineData(1)]
    public void Taps_that_come_within_one_long_frame_all_count(int secondFinger)
    {
        Listen<Clicks>(Patch("first", 0, 0, 100, 100));
        Listen<Clicks>(Patch("second", 200, 0, 100, 100));
        // Six events are reported before a single frame runs. The third tap uses the mouse again,
        // so its press must not be merged with the first, and with MouseId as second finger all
        // three taps share one id.
        foreach (var (id, x) in ((int, float)[])[(Touch.MouseId, 50), (secondFinger, 250), (Touch.MouseId, 50)])
        {
            PlayerInput.Report(new InputEvent(InputKind.TouchBegan, id, new Vector2(x, 50)));
            PlayerInput.Report(new InputEvent(InputKind.TouchEnded, id, new Vector2(x, 50)));
        }

        RunFrames(6);

        Assert.Equal(["first click", "second click", "first click"], m_calls);
    }

    [Theory]
    [InlineData(1, 15, true)]
    [InlineData(Touch.MouseId, 15, false)]      // the hand on a mouse may slip
    [InlineData(Touch.MouseId, 25, true)]
    public void Moving_far_on_a_button_in_a_list_ends_the_press_and_drags_the_list(int id, float way, bool drags)
    {
        var list = Patch("list", 0, 0, 500, 500);
        var button = Patch("button", 100, 100, 200, 100, list);
        Listen<Presses>(button);
        Listen<Clicks>(button);
        Listen<Drags>(list);

        Press(150, 150, id);
        MoveTo(150, 157, id);
        // The first move of 7 is too short for either kind of pointer. This one starts the drag at
        // 15 for a finger but not for the mouse. The point stays on the button, so the distance
        // alone ends the press.
        MoveTo(150, 150 + way, id);
        Release(150, 150 + way, id);

        // The drag carries only the step since the last move: a way of 15 gives 15 - 7 = 8. The
        // press is cancelled before the list hears of the drag, and no click follows.
        Assert.Equal(drags
            ? ["button down", "button up cancelled", "list begin", $"list drag (0, {way - 7})", "list end"]
            : ["button down", "button up", "button click"], m_calls);
    }

    [Theory]
    [InlineData(12, 50, false)]
    [InlineData(12, 80, true)]      // elsewhere
    [InlineData(30, 50, true)]      // after half a second
    public void A_double_click_presses_nothing_that_comes_up_behind_the_clicked_button(int framesBetween, float x, bool isMeant)
    {
        Listen<Clicks>(Patch("behind", 0, 0, 100, 100));
        var button = Patch("button", 0, 0, 100, 100);
        Listen<Clicks>(button);
        Tap(50, 50);
        button.SetActive(false);
        RunFrames(framesBetween);
        // With the button gone, this tap would land on the patch behind. It is swallowed only if
        // it comes soon and close to the first: 12 frames later at the same point it is, 30 units
        // to the side it is not.
        Tap(x, 50);
        Assert.Equal(isMeant ? ["button click", "behind click"] : ["button click"], m_calls);
    }

    /// <summary>There it would be a shot.</summary>
    [Fact]
    public void A_double_click_does_not_reach_the_level_behind_the_clicked_button()
    {
        var button = Patch("button", 0, 0, 100, 100);
        Listen<Clicks>(button);
        Tap(50, 50);
        button.SetActive(false);
        RunFrames(12);
        // Nothing is left under the pointer, but the press still counts as one on the UI, so that
        // code asking IsPointerOverUi leaves it alone. Thirty frames later the same press is free
        // again.
        Press(50, 50);
        Assert.True(EventSystem.IsPointerOverUi());
        Release(50, 50);
        RunFrames(30);
        Press(50, 50);
        Assert.False(EventSystem.IsPointerOverUi());
    }

    [Fact]
    public void The_drag_threshold_is_the_systems()
    {
        Listen<Drags>(Patch("list", 0, 0, 500, 500));
        System.DragThreshold = 50;
        Press(100, 100);
        MoveTo(140, 100);
        Assert.Empty(m_calls);
        // This move brings the distance from the press to exactly 50, which is enough. The drag
        // reports 10, the step from 140, not the 50 covered in all.
        MoveTo(150, 100);
        Assert.Equal(["list begin", "list drag (10, 0)"], m_calls);
    }

    [Fact]
    public void A_second_finger_counts_only_once_the_first_is_lifted()
    {
        Listen<Clicks>(Patch("left", 0, 0, 100, 100));
        Listen<Clicks>(Patch("right", 200, 0, 100, 100));
        Press(50, 50, 0);
        // While the first finger is down, the whole tap of the second is dropped, not kept for
        // later, so the right patch never gets its click.
        Press(250, 50, 1);
        Release(250, 50, 1);
        Release(50, 50, 0);
        Assert.Equal(["left click"], m_calls);
    }

    [Fact]
    public void The_pointer_enters_and_leaves_parents_only_once()
    {
        var panel = Patch("panel", 0, 0, 300, 100);
        Listen<Hovers>(panel);
        Listen<Hovers>(Patch("a", 0, 0, 100, 100, panel));
        Listen<Hovers>(Patch("b", 100, 0, 100, 100, panel));
        Play(InputKind.PointerMoved, 50, 50);
        // Going from a to b stays within the panel, so the panel hears nothing. Children come
        // before their parent both on entering and on leaving.
        Play(InputKind.PointerMoved, 150, 50);
        Play(InputKind.PointerMoved, 150, 500);
        Assert.Equal(["+a", "+panel", "-a", "+b", "-b", "-panel"], m_calls);
    }

    [Fact]
    public void A_button_that_shrinks_under_a_still_finger_is_still_clicked()
    {
        var button = Patch("button", 0, 0, 200, 100);
        Listen<Clicks>(button);
        Press(2, 50);
        // The finger is only 2 units from the edge and the scale takes 10 off the width of 200.
        // The click must depend on the pressed button, not on a new search under the finger.
        button.LocalScale = new Vector3(0.95f);
        RunFrames(1);
        Release(2, 50);
        Assert.Equal(["button click"], m_calls);
    }

    [Theory]
    [InlineData("gate", false)]
    [InlineData("gate below", true)]     // the nearest gate counts
    [InlineData("filter", false)]
    [InlineData("filter, lifted", true)] // a mask doesn't cut what is drawn apart from it
    [InlineData("group", false)]
    public void Touches_fall_through_what_does_not_take_them(string obstacle, bool isTaken)
    {
        Listen<Clicks>(Patch("back", 0, 0, 500, 500));
        var panel = Patch("panel", 0, 0, 500, 500);
        var front = Patch("front", 0, 0, 500, 500, panel);
        Listen<Clicks>(front);
        // The prefix also matches "gate below", where the closed gate on the panel stays and the
        // open one on front, being nearer, overrules it.
        if (obstacle.StartsWith("gate")) panel.Add<TouchGate>().Enabled = false;
        if (obstacle == "gate below") front.Add<TouchGate>();
        if (obstacle.StartsWith("filter")) panel.Add<Hole>();
        // Overriding the sorting takes front out of the reach of the filter on its parent, though
        // it remains a child of the panel.
        if (obstacle == "filter, lifted") front.Add<Canvas>().OverrideSorting = true;
        if (obstacle == "group") panel.Add<CanvasGroup>().BlocksTouches = false;

        Tap(250, 250);

        Assert.Equal([isTaken ? "front click" : "back click"], m_calls);
    }

    [Fact]
    public void Held_input_ends_the_press_without_a_click_and_is_back_in_the_next_frame()
    {
        var button = Patch("button", 0, 0, 100, 100);
        Listen<Presses>(button);
        Listen<Clicks>(button);
        Press(50, 50);
        // Holding ends the running press at once as cancelled, so the release that follows finds
        // no press to complete.
        System.HoldInput();
        Release(50, 50);
        Assert.Equal(["button down", "button up cancelled"], m_calls);
        Tap(50, 50);
        Assert.Equal("button click", m_calls[^1]);
    }

    [Fact]
    public void A_gesture_can_be_handed_on_to_a_parent()
    {
        var pager = Patch("pager", 0, 0, 500, 500);
        Listen<Drags>(pager);
        Patch("list", 0, 0, 500, 500, pager).Add<Forwarder>();
        Press(100, 100);
        MoveTo(150, 100);
        Release(150, 100);
        Assert.Equal(["pager begin", "pager drag (50, 0)", "pager end"], m_calls);
    }

    [Fact]
    public void A_handler_that_fails_or_destroys_its_object_stops_nobody()
    {
        Patch("bad", 0, 0, 100, 100).Add<Bomb>();
        Listen<Clicks>(Patch("good", 200, 0, 100, 100));
        // The filter throws first, and the touch is taken all the same, since OnPointerDown runs
        // next and throws as well. Both exceptions are logged, and the next tap works as usual.
        Tap(50, 50);
        Tap(250, 50);
        Assert.Equal(["good click"], m_calls);
        Assert.Equal(["Exception in Bomb.TakesTouch() <- dud", "Exception in Bomb.OnPointerDown() <- boom"], TakeProblems());
    }

    [Fact]
    public void A_resting_mouse_costs_no_memory()
    {
        for (int i = 0; i < 20; i++) Listen<Hovers>(Patch("patch" + i, i * 40, 0, 60, 100));
        Play(InputKind.PointerMoved, 150, 50);
        // These frames let the entering of the patch and its entry in m_calls happen before memory
        // is measured.
        RunFrames(3);
        Assert.Equal(0, Allocations.Of(() => RunFrames(10)));
    }

    /// <summary>
    /// The list is handed over right after the component is added, because Note and the hover
    /// handlers use Calls without a check for null.
    /// </summary>
    void Listen<T>(SceneObject o) where T : Listener, new() => o.Add<T>().Calls = m_calls;

    abstract class Listener : Component
    {
        public List<string> Calls = null!;

        protected void Note(string what) => Calls.Add(Owner.Name + " " + what);
    }

    sealed class Presses : Listener, IPointerDown, IPointerUp
    {
        public void OnPointerDown(PointerEvent e) => Note("down");

        public void OnPointerUp(PointerEvent e) => Note(e.IsCancelled ? "up cancelled" : "up");
    }

    sealed class Clicks : Listener, IPointerClick
    {
        public void OnPointerClick(PointerEvent e) => Note("click");
    }

    sealed class Drags : Listener, IBeginDrag, IDrag, IEndDrag
    {
        public void OnBeginDrag(PointerEvent e) => Note("begin");

        public void OnDrag(PointerEvent e) => Note($"drag ({e.Delta.X}, {e.Delta.Y})");

        public void OnEndDrag(PointerEvent e) => Note("end");
    }

    sealed class Hovers : Listener, IPointerEnter, IPointerExit
    {
        public void OnPointerEnter(PointerEvent e) => Calls.Add("+" + Owner.Name);

        public void OnPointerExit(PointerEvent e) => Calls.Add("-" + Owner.Name);
    }

    sealed class Forwarder : Component, IBeginDrag, IDrag, IEndDrag
    {
        /// <summary>
        /// The search starts at the parent, because this object handles the same actions and would
        /// otherwise be found again.
        /// </summary>
        public void OnBeginDrag(PointerEvent e) => e.SendUp(PointerAction.BeginDrag, Owner.Parent);

        public void OnDrag(PointerEvent e) => e.SendUp(PointerAction.Drag, Owner.Parent);

        public void OnEndDrag(PointerEvent e) => e.SendUp(PointerAction.EndDrag, Owner.Parent);
    }

    sealed class Hole : Component, ITouchFilter
    {
        public bool TakesTouch(Vector2 screenPoint) => false;
    }

    sealed class Bomb : Component, ITouchFilter, IPointerDown
    {
        public bool TakesTouch(Vector2 screenPoint) => throw new InvalidOperationException("dud");

        public void OnPointerDown(PointerEvent e)
        {
            // The object is destroyed before the throw, so the event system has to cope with both
            // in one call.
            Owner.Destroy();
            throw new InvalidOperationException("boom");
        }
    }
}
