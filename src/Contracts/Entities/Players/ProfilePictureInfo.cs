using System.Globalization;
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Entities.Players;

/// <summary>The picture of a player or a team, and the frame around it.</summary>
[MessagePackObject]
public sealed class ProfilePictureInfo
{
    const int DefaultAvatarId = 0;
    const int DefaultFrameId = 0;
    const int FreeAvatarIdMax = 0;
    const int FreeFrameIdMax = 0;

    public ProfilePictureInfo() { }

    public ProfilePictureInfo(string? value, int frame)
    {
        Value = value;
        SetFrame(frame);
    }

    [SerializationConstructor]
    public ProfilePictureInfo(string? value, string? frame)
        : this(value, int.TryParse(frame, CultureInfo.InvariantCulture, out int id) ? id : DefaultFrameId) { }

    /// <summary>The number of an avatar, or the address of a picture.</summary>
    [Key(0), JsonPropertyName("value")] public string? Value { get; set; } = "0";

    /// <summary><see cref="FrameId"/> as text.</summary>
    [Key(1), JsonPropertyName("frame")] public string? Frame { get; set; } = "0";

    [Key(2), JsonPropertyName("frame_id"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public int? FrameId { get; set; } = DefaultFrameId;

    public static ProfilePictureInfo Default => FromAvatar(DefaultAvatarId);

    /// <summary>One of the avatars and frames that cost nothing.</summary>
    public static ProfilePictureInfo Random => new(
        TextOf(System.Random.Shared.Next(DefaultAvatarId, FreeAvatarIdMax + 1)),
        System.Random.Shared.Next(DefaultFrameId, FreeFrameIdMax + 1));

    public static ProfilePictureInfo FromAvatar(int avatarId) => new(TextOf(avatarId), DefaultFrameId);

    public static ProfilePictureInfo FromUrl(string url) => new(url, DefaultFrameId);

    /// <exception cref="FormatException">The text is neither blank, nor an address, nor a number.</exception>
    public static ProfilePictureInfo FromAny(string? value)
    {
        if (string.IsNullOrWhiteSpace(value)) return Default;
        return value.StartsWith("http", StringComparison.Ordinal)
            ? FromUrl(value)
            : FromAvatar(int.Parse(value, CultureInfo.InvariantCulture));
    }

    public void SetFrame(int frameId) => (FrameId, Frame) = (frameId, TextOf(frameId));

    public override string ToString() => $"{Value} (F:{Frame}, FID:{FrameId})";

    static string TextOf(int number) => number.ToString(CultureInfo.InvariantCulture);
}
