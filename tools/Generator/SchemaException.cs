namespace Vandor.Generator;

/// <summary>An error in a schema. The message has the format that builds show with file and line.</summary>
sealed class SchemaException(string file, int line, string what) : Exception($"{file}({line}): error VNS001: {what}");
