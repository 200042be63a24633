namespace Foundation;

readonly record struct TypePair(Type SourceType, Type TargetType);
