import { importTool } from './setup/build.mjs';
import { prepare } from './setup/prepare.mjs';
import { giveUp, inProject } from './setup/project.mjs';

const args = process.argv.slice(2);
if (args.includes('--dev')) process.env.NODE_ENV = 'development';

await prepare({
  mayBeOld: true,
  needsBrowser: async () => (await (await importTool('chooseHost')).chooseHost()) !== 'tabs',
});
const { launch } = await importTool('launch');
const status = await launch(inProject('dist/resources'), args).catch((error) => giveUp(error.message));
process.exit(status);
