namespace Foundation;

public enum DeviceType
{
    Editor = 0,
    Tablet = 1,
    Phone = 2,
    UnknownIOS = 3,
    Unknown = 4,
}
