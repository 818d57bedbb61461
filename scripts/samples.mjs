/*
 * Prepares the project without asking for a browser, then passes the first command line argument
 * to the sample writer.
 */
import { importTool } from './setup/build.mjs';
import { prepare } from './setup/prepare.mjs';
import { giveUp } from './setup/project.mjs';

await prepare({ needsBrowser: () => false });
const { writeSampleFiles } = await importTool('simulate');
await writeSampleFiles(process.argv[2]).catch((error) => giveUp(`The samples could not be written: ${error.message}`));
