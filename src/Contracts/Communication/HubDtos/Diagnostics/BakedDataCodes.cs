namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Whether an answer holds the block of data that was asked for.</summary>
public static class BakedDataCodes
{
    public const string Data = "data";
    public const string NotModified = "not_modified";
    public const string NoData = "no_data";
}
