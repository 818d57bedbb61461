import { DataChangeManager } from '../sync/DataChangeManager';
import { MidiCommand } from '../sync/knobs/MidiCommand';
import { BizDataModel } from '../worker/businessModel';
import { ConsoleWorker } from '../worker/ConsoleWorker';
import { createBackupKeys } from '../worker/commands/backupKeys';
import { FuncsCommand } from '../worker/commands/functions';
import { createLayerKeys } from '../worker/commands/layerKeys';
import { PresetCommand } from '../worker/commands/PresetCommand';
import { ScreenCommand } from '../worker/commands/ScreenCommand';
import { WebWorkerFetch } from '../worker/httpClient';
import type { PostToPage } from '../worker/protocol';
import { receiveMessages } from '../worker/receiveMessages';

/** Puts together the modules of the command worker, for its thread. */
export function serveCommands(postToPage: PostToPage) {
  const model: BizDataModel = new BizDataModel((message) => postToPage({ ...message, sentAtMs: Date.now() }));
  const webFetch = new WebWorkerFetch(model);
  const dataChangeMgt = new DataChangeManager(model, webFetch);
  const midiCommand = new MidiCommand(model, webFetch);
  model.setDataChangeMgt(dataChangeMgt);
  model.setMidiCommand(midiCommand);
  const presetCommand = new PresetCommand(model, webFetch);
  const modules = {
    dataChangeMgt,
    funcsCommand: new FuncsCommand(model, webFetch),
    presetCommand,
    screenCommand: new ScreenCommand(model, webFetch),
    inputCommand: createBackupKeys(model),
    layerCommand: createLayerKeys(model),
    midiCommand,
  };
  const { receive, closePort } = receiveMessages(new ConsoleWorker(model, webFetch, modules));

  function stop(): void {
    closePort();
    dataChangeMgt.stop();
    midiCommand.stop();
    presetCommand.stop();
  }
  return { receive, stop };
}
