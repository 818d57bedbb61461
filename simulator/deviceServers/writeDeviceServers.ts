import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { SubcardType } from '../../web/veskos/foundation/enums/cards';
import { ModelId } from '../../web/veskos/foundation/enums/device';
import { MAIN_SLOT, VIRTUAL_MODELS } from '../model/nodes/deviceModels';

/** The programs that play devices, and where their folders have the configuration files of the models. */
const SERVERS = {
  bxserver: { program: 'bxserver', configFolder: '' },
  VeskoServer: { program: 'veskoserver', configFolder: 'config' },
};

/** Whether the second server plays this model. The first one plays all others. */
const isOfSecond = (modelId: ModelId) => [ModelId.Fyrn1, ModelId.Fyrn2, ModelId.Selm1, ModelId.Selm2].includes(modelId);

/** The cards that fit into the slots of each type. */
const CARDS: Record<string, number[]> = {
  input: [30976, 31106],
  output: [31040, 31041, 31045],
  mvr: [31559],
  aux: [31044],
};

const nameType = (type: SubcardType) => SubcardType[type].toLowerCase();

/**
 * Writes the two servers that play virtual devices, laid out as they are installed: a table of models, the program of
 * each, and a configuration file with its slots. The programs are scripts, so Windows cannot start them.
 */
export function writeDeviceServers(folder: string, serveDeviceModule: string): void {
  const write = (path: string, text: string, mode?: number) => {
    mkdirSync(dirname(join(folder, path)), { recursive: true });
    writeFileSync(join(folder, path), text, { mode });
  };
  for (const [server, { program, configFolder }] of Object.entries(SERVERS)) {
    const models = VIRTUAL_MODELS.filter(({ baseInfo }) => isOfSecond(baseInfo.modelId) === (server === 'VeskoServer'));
    const devices = models.map(({ baseInfo: { modelId } }) => ({ modelId, dir: ModelId[modelId] as string }));
    write(`${server}/device.json`, JSON.stringify({ devices }, null, 2));
    // Without this, Node.js would take a program without a file extension for a module.
    write(`${server}/package.json`, '{ "type": "commonjs" }');

    for (const { baseInfo, subcardList } of models) {
      const { modelId } = baseInfo;
      const slots = subcardList
        .filter(({ slotId }) => slotId !== MAIN_SLOT)
        .map(({ slotId, cardType }) => ({ slotId, cardType, type: nameType(cardType) }));
      const config = JSON.stringify({ modelId, slots, cards: slots.length > 0 ? CARDS : {} }, null, 2);
      write(join(server, configFolder, String(modelId), `${modelId}.json`), config);
      const start = `import(${JSON.stringify(serveDeviceModule)}).then((own) => own.serveDevice('${server}', process.argv.slice(2)));`;
      write(join(server, 'exec', ModelId[modelId] as string, program), `#!/usr/bin/env node\n${start}\n`, 0o755);
    }
  }
}
