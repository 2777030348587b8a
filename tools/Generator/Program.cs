/*
 * Runs the generator named by the first argument and returns its result as the exit code: 2 for
 * wrong arguments or an unknown name, 1 for a schema error.
 */
using Vandor.Generator;

// Usage: generator protocol|tables|getters SCHEMA-FOLDER OUT-FOLDER
if (args is not [var what, var schema, var output])
{
    Console.Error.WriteLine("usage: generator protocol|tables|getters SCHEMA-FOLDER OUT-FOLDER");
    return 2;
}
Directory.CreateDirectory(output);
try
{
    return what switch
    {
        "protocol" => ProtocolGenerator.Run(schema, output),
        "tables" => TableGenerator.Run(schema, output),
        "getters" => TableGenerator.RunGetters(schema, output),
        _ => 2,
    };
}
catch (SchemaException wrong)
{
    Console.Error.WriteLine(wrong.Message);
    return 1;
}
