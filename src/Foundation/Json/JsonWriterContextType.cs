namespace Foundation;

enum JsonWriterContextType
{
    None = 0,
    Root = 1,
    Object = 2,
    Array = 3,
    Property = 4,
}
