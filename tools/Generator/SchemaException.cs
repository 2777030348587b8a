namespace Vandor.Generator;

/// <summary>A mistake in a schema, in the form in which a build shows it with its file and line.</summary>
sealed class SchemaException(string file, int line, string what) : Exception($"{file}({line}): error VNS001: {what}");
