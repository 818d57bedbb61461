import { importTool } from './setup/build.mjs';
import { prepare } from './setup/prepare.mjs';
import { giveUp } from './setup/project.mjs';

await prepare({ needsBrowser: () => false });
const { simulate } = await importTool('simulate');
await simulate().catch((error) => giveUp(`The simulated device service could not start: ${error.message}`));
