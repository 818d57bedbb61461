import { LayerCommandCode as Code } from '../../foundation/enums/commands';
import { logger } from '../../foundation/logging/logger';
import type { EditorLayer } from '../../layers/editorTypes';
import type { KeyCommand } from '../../worker/protocol';

/** The words by which support finds in the log what a key does. Source and create keys log their own requests. */
const BEGIN: Readonly<Partial<Record<number, (key: string, layers: string) => string>>> = {
  [Code.layerDelete]: (key, layers) =>
    `删除图层指令执行${key}\n当前图层数据${layers}\n[perf][layer-delete]: delete start ${layers}`,
  [Code.layerDeleteMulti]: (key) => `批量删除图层指令执行\n[perf][layer-clear]: clear start ${key}`,
  [Code.layerEnable]: (key, layers) => `图层开关指令执行${key}\n当前图层数据${layers}`,
  [Code.layerCopy]: (_, layers) => `[perf][layer-copy]: copy start ${layers}`,
  [Code.layerMirror]: (_, layers) => `[perf][layer-mirror]: mirror start ${layers}`,
};

const OUTCOME: Readonly<Partial<Record<number, string>>> = {
  [Code.layerDelete]: '删除图层响应结果：',
  [Code.layerDeleteMulti]: '删除图层响应结果：',
  [Code.layerTop]: '图层z序设置响应结果：',
  [Code.layerUp]: '图层z序设置响应结果：',
  [Code.layerBottom]: '图层z序设置响应结果：',
  [Code.layerDown]: '图层z序设置响应结果：',
};

/** Does what a key asks for, and writes to the log what that is and whether it was done. */
export async function logKey(key: KeyCommand, layers: readonly EditorLayer[], act: () => unknown): Promise<void> {
  const startedAtMs = performance.now();
  const outcome = act();
  const named = layers.map(({ sn, layerId, enable, window }) => ({ sn, layerId, enable, window }));
  const begin = BEGIN[key.command]?.(JSON.stringify(key), JSON.stringify(named));
  if (begin) logger.info(begin);
  const isDone = await outcome;
  const title = OUTCOME[key.command];
  if (title) logger.info(`${title}${isDone},耗时${Math.round(performance.now() - startedAtMs)}`);
}
