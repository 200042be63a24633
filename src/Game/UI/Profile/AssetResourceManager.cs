using Engine.Drawing;
using Engine.Maths;

namespace Core.UI;

/// <summary>The avatars, their frames and their background colours, for every view of a player or a bot.</summary>
[ExecutionOrder(-100)]
public sealed class AssetResourceManager : Component
{
    public const int KnownIcons = 8, KnownFrames = 3;

    [Authored] List<Sprite> m_profileIcons = [];
    [Authored] List<Sprite> m_profileFrames = [];

    /// <summary>One for each avatar.</summary>
    [Authored] List<Color> m_profileBGColors = [];

    public static AssetResourceManager? Instance { get; private set; }

    public int ProfileIconCount => m_profileIcons.Count;

    public int ProfileFrameCount => m_profileFrames.Count;

    public int ProfileBGColorCount => m_profileBGColors.Count;

    public override void OnCreate() => Instance = this;

    /// <summary>An unknown index gives the first avatar.</summary>
    public Sprite? GetProfileIcon(int index) => m_profileIcons.ElementAtOrDefault(ValidIcon(index));

    public Sprite? GetProfileFrame(int index) => m_profileFrames.ElementAtOrDefault(ValidFrame(index));

    /// <summary>The colour behind the avatar of that index.</summary>
    public Color GetProfileBGColor(int index) =>
        ValidIcon(index) < m_profileBGColors.Count ? m_profileBGColors[ValidIcon(index)] : Color.White;

    public static int ValidIcon(int index) => index is >= 0 and < KnownIcons ? index : 0;

    public static int ValidFrame(int index) => index is >= 0 and < KnownFrames ? index : 0;
}
