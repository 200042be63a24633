/*
 * Pins the bytes of the MessagePack records that game and server exchange, and how readers treat
 * input that differs from them. Layouts lists a record beside its exact encoding, OddArrays lists
 * arrays that are shorter, longer or otherwise unlike today's, and further cases must be refused.
 * All hand-written bytes go through Read, which uses the game's own options, while writing uses
 * s_plain so that the output can be compared literally. Two tests also cover JSON, where the whole
 * numbers of a save and the member names of a sign-in request matter.
 */
using System.Text.Json;
using MessagePack;
using ZarederIdeve.Contracts.Auth;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Communication.HubDtos.Client;
using ZarederIdeve.Contracts.Entities.IAP;
using ZarederIdeve.Contracts.Entities.Leaderboards;
using ZarederIdeve.Contracts.Entities.Players;
using ZarederIdeve.Contracts.Entities.Shop;
using ZarederIdeve.Contracts.MessagePackWire;

namespace Game.Tests.Backend;

/// <summary>Game and test server share the records and would agree on any mistake, so the bytes here are written by hand.</summary>
public sealed class WireFormatTests
{
    /// <summary>
    /// One second after the Unix epoch in the shortest MessagePack timestamp: four bytes of
    /// extension type -1 (ff) holding the seconds.
    /// </summary>
    const string Second1 = "d6ff00000001";
    /// <summary>
    /// The default DateTime lies in year 1, before the epoch, so it takes the twelve-byte
    /// timestamp: four bytes of nanoseconds, then the seconds as a negative 64-bit number.
    /// </summary>
    const string ZeroDate = "c70cff 00000000 fffffff1886e0900";

    static readonly DateTime s_second1 = DateTime.UnixEpoch.AddSeconds(1);
    /// <summary>
    /// Compression would hide the layout, so it is switched off for writing; everything else stays
    /// as the game has it.
    /// </summary>
    static readonly MessagePackSerializerOptions s_plain =
        WireFormat.MessagePackOptions.WithCompression(MessagePackCompression.None);

    /// <summary>
    /// Spaces only group the digits. In "97 01 a0 c3 c0 cd012c 80 90", 97 opens an array of seven:
    /// 1, an empty text, true, nil, 300 in two bytes, an empty map and an empty array. Position
    /// alone tells the reader what a value is, so moving or inserting a key breaks the row. The two
    /// rows of GetRemoteConfigResponseDto show an array whose length varies: four elements by
    /// default, five once Segments is set.
    /// </summary>
    public static TheoryData<object, string> Layouts => new()
    {
        { new GetPlayerSaveDto(), "92 01 c0" },
        { new GetPlayerSaveResponseDto(GetPlayerSaveResponseDto.Unchanged, null), "93 01 c0 02" },
        { new PlayerSave(s_second1, 1, new() { ["a"] = "b" }), $"94 {Second1} 01 81a161a162 c2" },
        {
            new UpdatePlayerSaveDto(new() { Version = 1, DeletedKeys = ["a"], UpdateId = "u" }),
            $"92 01 95 {ZeroDate} 01 80 91a161 a175"
        },
        { new UpdatePlayerSaveResponseDto(3, s_second1, null), $"94 01 03 {Second1} c0" },
        { new GetPlayerResponseDto { SaveTimestamp = s_second1 }, $"94 01 c0 {Second1} c0" },
        { new RegisterPlayerDeviceDto("a", "b", "c"), "94 01 a161 a162 a163" },
        { new UpdatePlayerProfileDto("a", new("7", 3)), "93 01 a161 93 a137 a133 03" },
        { new SetEventProgressDto("a", "b"), "93 01 a161 a162" },
        { new ClaimStepRewardsDto("a", [2], null), "94 01 a161 9102 c0" },
        { new GetShopResponseDto { NotModified = true, RefreshAfterEpochSeconds = 300 }, "97 01 a0 c3 c0 cd012c 80 90" },
        {
            new ShopOfferDto { OfferId = "a", Purchases = 1, MaxPurchases = 2, ExpiresAfterSeconds = 3 },
            "99 a161 90 90 a0 01 02 c0 80 03"
        },
        { new ShopStepDto { Sku = "a", PriceUsdCents = 99 }, "94 a161 90 80 63" },
        { new ShopRewardDto { Type = "a", Id = "b", Amount = 5_000_000_000 }, "93 a161 a162 cf000000012a05f200" },
        { new ShopValue(), "95 a6737472696e67 00 cb0000000000000000 c0 c2" },
        { new RequirementDto { Item = "a", Value = -1 }, "94 a161 a24571 ff c0" },
        { new SaveIAPRecordsDto([]), "93 01 90 c0" },
        { new SaveIAPRecordsResponseDto(), "94 01 c0 c0 c0" },
        { new IAPRecord(), $"dc001a c0c0c0c0c0c0c0 c2 c0c0 {ZeroDate} c0c0c0 ca00000000 ca00000000 c0c0 90 c0c0 ff c0c0c0c0" },
        { new SocialCredentialDto { Provider = "a", IdToken = "b" }, "97 a161 a162 c0 c0 c0 c0 c0" },
        {
            new SocialSignInResponseDto { Outcome = SocialSignInOutcome.LoadOffer, UpdateRequired = true },
            "9b 01 05 c0c0c0c0c0 c2 c0 c3 c2"
        },
        { new PlayerAccountSummary { Level = 7, Coins = 9 }, "96 c0 c0 c0 07 c0 09" },
        { new AccountSwitchDto { PlayerId = "a", ExpiresIn = 5, Reason = "b" }, "9b c0c0c0 a161 c0c0 05 c0c0 a162 c0" },
        { new SignOutProviderResponseDto { EndsSession = true }, "94 01 c3 c0 c0" },
        { new ReportReferralAttributionDto { IsDeferred = true }, "9d 01 a0 a0 c0c0c0c0c0c0 c3 c0c0c0" },
        { new GetRefereeAttributionsDto(), $"93 01 cd03e8 {ZeroDate}" },
        { new OnNewsReceivedDto(new() { Id = "a", ExpiresAtEpochSeconds = 2 }), "92 01 97 a161 a0 00 02 a0 90 c0" },
        { new ReportAdEcpmDto { Ecpm = 2 }, "93 cb4000000000000000 a0 a0" },
        { new GetRemoteConfigResponseDto { Version = "1" }, "94 a131 c2 c0 90" },
        { new GetRemoteConfigResponseDto { Segments = [] }, "95 c0 c2 c0 90 80" },
        { new LeaderboardEntryPlayer { PlayerId = "a", Score = 5, Progression1 = 2 }, "9d c0 a161 c0c0c0c0 c0c0c0c0 05 02 00" },
        {
            new CallResult<PingResponseDto> { ServerProcessTime = s_second1, Success = true, Value1 = new() },
            $"95 {Second1} c3 c0 ff 9101"
        },
        { new CallResult<int, int, int> { ServerProcessTime = s_second1, Value3 = 3 }, $"97 {Second1} c2 c0 ff 00 00 03" },
        {
            new Player { Id = "a", CreatedAt = s_second1, RandomSeed = 0 },
            $"dc0026 a161 c0c0c0 {Second1} c0 c0c0 a0a0 9090 c0c0c0 90 00 c0c0c0c0 c2c2 c0"
                + " cb0000000000000000 9180 c0 01 c0 00 a0 00 c0c0c0c0 93008080 90"
        },
    };

    /// <summary>
    /// Each row pairs an array with the record that must come out of it. A nested array or map
    /// counts as one element and has to be skipped whole: in "96 01 03 c0 c0 920102 81a16101" the
    /// fifth is [1, 2] and the sixth a map, and both vanish without disturbing the 3. Nil becomes
    /// zero, an empty collection or null, depending on the member, and the elements after it are
    /// still read, such as FrameId = 4.
    /// </summary>
    public static TheoryData<string, object> OddArrays => new()
    {
        // Too few elements: a record built by its constructor gets zeros; any other keeps its defaults.
        { "90", new PingDto(0) },
        { "90", new SignOutProviderDto { Version = 1 } },
        { "90", new GetPlayerResponseDto(0, null) },
        { "90", new RequirementDto { Item = "CurrentLevel", Op = "Eq" } },
        { "91 03", new OnTestMessageDto(3, null) },
        { "91 01", new OnNewsReceivedDto(new NewsItemDto()) },
        { "92 a23132 a133", new ProfilePictureInfo("12", 3) },
        { $"92 {Second1} c3", new CallResult<PingResponseDto> { ServerProcessTime = s_second1, Success = true, ErrorCode = -1 } },
        // Extra elements, or a value in an unused position.
        { "96 01 03 c0 c0 920102 81a16101", new UpdatePlayerSaveResponseDto(3, default, null) },
        { "94 01 9101 81a16101 c0", new SaveIAPRecordsResponseDto() },
        { "97 a161 c0c0c0c0c0 9101", new SocialCredentialDto { Provider = "a" } },
        { "96 c0 c3 c0 c0 c0 9101", new GetRemoteConfigResponseDto { NotModified = true, Assignments = [] } },
        // Nil.
        { "93 c0 01 c0", new PlayerSave(default, 1, []) },
        { "92 01 c0", new SocialSignInResponseDto { Outcome = SocialSignInOutcome.None } },
        { "93 00 81a161c0 c0", new PlayerPurchaseCounters { ByOffer = { ["a"] = 0 }, ByTag = null! } },
        { "93 a23132 c0 04", new ProfilePictureInfo("12", 0) { FrameId = 4 } },
        // An integer for a floating-point number.
        { "91 02", new ReportAdEcpmDto { Ecpm = 2 } },
    };

    [Theory, MemberData(nameof(Layouts))]
    public void A_record_is_an_array_by_its_keys(object record, string hex)
    {
        // The parameter is typed object, so the serializer has to be told the real type.
        var type = record.GetType();
        // Checks both directions at once: the record built here and the one read from the
        // hand-written bytes must each be written as exactly these bytes. A member that the reader
        // dropped would show in the second.
        Assert.All([record, Read(type, hex)], each =>
            Assert.Equal(hex.Replace(" ", ""), Convert.ToHexStringLower(MessagePackSerializer.Serialize(type, each, s_plain))));
    }

    /// <summary>
    /// Compared as JSON text, since lists and dictionaries have no equality by content and two
    /// equal results would otherwise count as different.
    /// </summary>
    [Theory, MemberData(nameof(OddArrays))]
    public void Arrays_of_older_and_newer_servers_are_read(string hex, object expected) =>
        Assert.Equal(JsonSerializer.Serialize(expected), JsonSerializer.Serialize(Read(expected.GetType(), hex)));

    /// <summary>
    /// Assert.Throws wants exactly this exception type, so callers can rely on one kind of failure
    /// whatever is wrong with the bytes. The array header dd7fffffff, for instance, announces
    /// 2,147,483,647 items with none following, and has to end here too instead of in an exhausted
    /// memory.
    /// </summary>
    [Theory]
    [InlineData(typeof(PingDto), "91 c0")]                              // nil for a number
    [InlineData(typeof(GetRemoteConfigResponseDto), "92 c0 c0")]        // nil for a bool
    [InlineData(typeof(ReportAdEcpmDto), "91 a161")]                    // a text for a number
    [InlineData(typeof(PingDto), "91 cfffffffffffffffff")]              // too large
    [InlineData(typeof(PingDto), "80")]                                 // no array
    [InlineData(typeof(GetNewsFeedResponseDto), "92 01 dd7fffffff")]    // promises two billion items
    [InlineData(typeof(PlayerSave), "93 c0 01 81a161 c70164 00")]       // the extension that would name a type
    public void A_hostile_message_fails_as_a_whole(Type type, string hex) =>
        Assert.Throws<MessagePackSerializationException>(() => Read(type, hex));

    /// <summary>
    /// Repeats the bytes of one level 100,000 times after the head: a list within a list as a value
    /// of the save, or a condition whose second element holds the next condition. .NET can't catch
    /// a stack overflow, which would end the whole test run, so the reader has to give up at some
    /// depth before that.
    /// </summary>
    [Theory]
    [InlineData(typeof(PlayerSave), "93 c0 01 81a161", "91")]
    [InlineData(typeof(ConditionDto), "", "92 c0 91")]
    public void Endless_nesting_fails_before_the_stack_does(Type type, string head, string level) =>
        Assert.Throws<MessagePackSerializationException>(
            () => Read(type, head + string.Concat(Enumerable.Repeat(level, 100_000)) + "c0"));

    /// <summary>
    /// The values of a save have no declared type, so the reader picks one from the bytes. Both
    /// formats must pick the same, or a cast in the game would work with one and fail with the
    /// other.
    /// </summary>
    [Fact]
    public void Whole_numbers_of_a_save_are_long_in_both_formats()
    {
        var options = new JsonSerializerOptions();
        // By default System.Text.Json leaves untyped values as JsonElement instead of numbers and
        // lists.
        WireFormat.ConfigureJson(options);
        // The same content twice. In the bytes, 07 is a one-byte integer, d1ff00 the 16-bit
        // integer -256 and cb a 64-bit floating-point 2.0, so widths differ although each whole
        // number must become long.
        PlayerSave[] saves =
        [
            (PlayerSave)Read(typeof(PlayerSave), "93 c0 01 83 a161 07 a162 91d1ff00 a163 cb4000000000000000")!,
            JsonSerializer.Deserialize<PlayerSave>("""{"data": {"a": 7, "b": [-256], "c": 2.0}}""", options)!,
        ];
        // In JSON, 2.0 has to stay a double because of how it is written, though its value is
        // whole.
        Assert.All(saves, save => Assert.Equal([7L, new List<object?> { -256L }, 2.0], save.Data.Values));
    }

    /// <summary>
    /// Covers record types that have no row in Layouts, including ones added later, since it finds
    /// them by their attribute.
    /// </summary>
    [Fact]
    public void Every_record_can_be_written_and_read()
    {
        // A generic record such as CallResult can't be created without its type arguments, so it
        // is left to the tables above.
        var records = typeof(Player).Assembly.GetTypes()
            .Where(type => type.IsDefined(typeof(MessagePackObjectAttribute), false) && !type.IsGenericType).ToList();
        // Assert.All passes on an empty list, so a search that finds nothing would otherwise go
        // unnoticed.
        Assert.NotEmpty(records);
        Assert.All(records, type =>
        {
            // Creates each record without arguments, so a class needs a public parameterless
            // constructor to get through here.
            byte[] bytes = MessagePackSerializer.Serialize(type, Activator.CreateInstance(type), s_plain);
            // Writes, reads and writes again; comparing the bytes spares each record an equality
            // of its own.
            Assert.Equal(
                bytes, MessagePackSerializer.Serialize(type, MessagePackSerializer.Deserialize(type, bytes, s_plain), s_plain));
        });
    }

    /// <summary>
    /// Unset members have to be sent as null and not left out. The call passes no options, so names
    /// such as device_key must come from the type itself.
    /// </summary>
    [Fact]
    public void An_identity_request_names_all_its_members() => Assert.Equal(
        """{"device_key":"k","device_id":null,"client_instance_id":null,"platform":null}""",
        JsonSerializer.Serialize(new AuthDeviceRequest { DeviceKey = "k" }));

    /// <summary>
    /// Convert.FromHexString refuses spaces, so they go first. The options are the game's own,
    /// without the change made for s_plain.
    /// </summary>
    static object? Read(Type type, string hex) =>
        MessagePackSerializer.Deserialize(type, Convert.FromHexString(hex.Replace(" ", "")), WireFormat.MessagePackOptions);
}
