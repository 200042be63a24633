/*
 * Checks how SDL events turn into the game's touches and keys. A test pushes an event, runs one
 * frame so that the queue is read, and then looks at PlayerInput, whose phases describe that
 * frame. PlayerInput is static, so the touch tests end by lifting the finger. The tests do nothing
 * where no window opens.
 */
using System.Numerics;
using Engine.Input;
using Engine.Loop;
using SDL;
using static SDL.SDL3;

namespace Engine.Tests.Drawing;

/// <summary>Sends events through the window system's own queue, as real input does.</summary>
public unsafe class WindowEventTests : DrawingTest
{
    public WindowEventTests() => PlayerInput.Connect();

    [Fact]
    public void Mouse_and_fingers_arrive_as_touches_in_pixels_from_the_lower_left()
    {
        if (!CanDraw) return;
        // Button 1 is the left one. SDL counts y from the top, so 30 becomes Height - 30.
        Push(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN,
            (ref SDL_Event e) => (e.button.button, e.button.x, e.button.y) = (1, 20, 30));
        RunFrames(1);
        Assert.Equal(new Touch(Touch.MouseId, TouchPhase.Began, new Vector2(20, Height - 30), default), PlayerInput.Touches[0]);
        // The button is still down, so losing the focus has to cancel the touch; no release may
        // ever arrive.
        Push(SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST, static (ref SDL_Event _) => { });
        RunFrames(1);
        Assert.Equal(TouchPhase.Cancelled, PlayerInput.Touches[0].Phase);
        Assert.False(App.HasFocus);

        // SDL gives finger positions as fractions of the window from the top left: 0.25 down is
        // 0.75 of the height from below. The large finger ID becomes the touch ID 0.
        Push(SDL_EventType.SDL_EVENT_FINGER_DOWN,
            (ref SDL_Event e) => (e.tfinger.fingerID, e.tfinger.x, e.tfinger.y) = ((SDL_FingerID)987654321, 0.5f, 0.25f));
        RunFrames(1);
        Assert.Equal(new Touch(0, TouchPhase.Began, new Vector2(Width / 2f, Height * 0.75f), default), PlayerInput.Touches[0]);
        Push(SDL_EventType.SDL_EVENT_FINGER_UP,
            (ref SDL_Event e) => (e.tfinger.fingerID, e.tfinger.x, e.tfinger.y) = ((SDL_FingerID)987654321, 0.5f, 0.25f));
        RunFrames(1);
        Assert.Equal(TouchPhase.Ended, PlayerInput.Touches[0].Phase);
    }

    [Theory]
    [InlineData(SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST)]
    [InlineData(SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED)]
    public void A_finger_that_is_down_when_the_window_changes_touches_nothing_until_it_comes_down_again(SDL_EventType change)
    {
        if (!CanDraw) return;
        PushFinger(SDL_EventType.SDL_EVENT_FINGER_DOWN);
        RunFrames(1);
        Push(change, static (ref SDL_Event _) => { });
        RunFrames(1);
        Assert.Equal(new Touch(0, TouchPhase.Cancelled, PlayerInput.PointerPosition, default), Assert.Single(PlayerInput.Touches.ToArray()));
        // The finger was cancelled already, so lifting it must not report a second end. Only a new
        // press begins a touch again.
        PushFinger(SDL_EventType.SDL_EVENT_FINGER_UP);
        RunFrames(1);
        Assert.Equal(0, PlayerInput.Touches.Length);
        PushFinger(SDL_EventType.SDL_EVENT_FINGER_DOWN);
        RunFrames(1);
        Assert.Equal(TouchPhase.Began, Assert.Single(PlayerInput.Touches.ToArray()).Phase);
        PushFinger(SDL_EventType.SDL_EVENT_FINGER_UP);
        RunFrames(1);

        // The same ID each time makes these events belong to one finger.
        static void PushFinger(SDL_EventType type) =>
            Push(type, static (ref SDL_Event e) => (e.tfinger.fingerID, e.tfinger.x, e.tfinger.y) = ((SDL_FingerID)7, 0.5f, 0.25f));
    }

    [Theory]
    [InlineData(SDL_Keycode.SDLK_Q, Key.Q)]
    [InlineData(SDL_Keycode.SDLK_7, Key.Digit7)]
    [InlineData(SDL_Keycode.SDLK_F11, Key.F11)]
    [InlineData(SDL_Keycode.SDLK_RETURN, Key.Enter)]
    [InlineData(SDL_Keycode.SDLK_RCTRL, Key.Control)]
    public void Keys_are_known_by_the_games_names(SDL_Keycode code, Key key)
    {
        if (!CanDraw) return;
        // The table includes the right control key, which arrives as the general Control.
        Push(SDL_EventType.SDL_EVENT_KEY_DOWN, (ref SDL_Event e) => e.key.key = code);
        RunFrames(1);
        Assert.True(PlayerInput.WasPressed(key) && PlayerInput.IsDown(key));
    }

    static void Push(SDL_EventType type, Fill fill)
    {
        SDL_Event e = default;
        e.type = (uint)type;
        fill(ref e);
        // SDL copies the event into its queue, so a pointer to this local is enough.
        SDL_PushEvent(&e);
    }

    /// <summary>
    /// Action can't pass by reference, and a lambda that got a copy would fill in an event that is
    /// never sent.
    /// </summary>
    delegate void Fill(ref SDL_Event e);
}
