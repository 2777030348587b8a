/*
 * Run returns 0 as the tables command's exit code.
 */
namespace Vandor.Generator;

static class TableGenerator
{
    public static int Run(string schemaFolder, string outputFolder) => 0;
}
