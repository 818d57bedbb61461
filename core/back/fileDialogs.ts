/*
 * Shows the dialogs for opening and saving files and turns their outcome into a `ShellResult`,
 * with a cancelled dialog as a result of its own. `openDialog` also turns errors into a result,
 * while `saveDialog` lets them reach its caller.
 */
import { join } from 'node:path';
import type { Dialogs, FileDialogOptions, PlatformWindow } from '../../platform/index';
import { appLog, messageOf } from '../log';
import { getStore } from '../store';
import { cancelledResult, ShellCode, type ShellResult } from './shellResult';

/**
 * Asks for files to open. On macOS the dialog belongs to the window that asked. Elsewhere it stands on its own, in
 * front of every window.
 */
export async function openDialog(
  dialogs: Dialogs,
  options: FileDialogOptions = {},
  findParent: () => Promise<PlatformWindow | undefined> = async () => undefined,
  system = process.platform,
): Promise<ShellResult<{ fileList: string[] }>> {
  appLog.info('(打开文件选择器)：打开文件选择器参数', JSON.stringify(options));
  try {
    // An entry needs a name or at least one extension to stay. If none is left, the dialog gets
    // undefined instead of an empty list.
    const filters = options.filters?.filter((filter) => filter?.name || filter?.extensions?.length);
    const cleaned = {
      ...options,
      defaultPath: options.defaultPath || undefined,
      filters: filters?.length ? filters : undefined,
    };
    // Elsewhere than on macOS `findParent` is not even called, and the dialog gets no second
    // argument at all.
    const parent: [PlatformWindow?] = system === 'darwin' ? [await findParent()] : [];
    const fileList = await dialogs.showOpenDialog(cleaned, ...parent);
    return fileList.length > 0
      ? { code: ShellCode.success, message: '读取成功!', data: { fileList } }
      : cancelledResult();
  } catch (error) {
    const reason = messageOf(error) || '未知错误';
    appLog.error('(打开文件选择器)错误：', JSON.stringify({ message: reason }));
    return { code: ShellCode.unknownError, message: `打开文件选择器失败: ${reason}`, data: {} };
  }
}

/** Asks where to save a file, and writes nothing. */
export async function saveDialog(
  dialogs: Dialogs,
  options: FileDialogOptions = {},
  parent?: PlatformWindow,
): Promise<ShellResult<{ filePath: string }>> {
  // `Keys` with a stored folder `/exports` becomes `/exports/Keys`. `join` would put an absolute
  // `/a/Keys` below that folder as well.
  const defaultPath = join(getStore().get('exportDefaultPath') ?? '', options.defaultPath ?? '');
  const filePath = await dialogs.showSaveDialog({ ...options, defaultPath }, parent);
  return filePath ? { code: ShellCode.success, message: '路径选择成功!', data: { filePath } } : cancelledResult();
}
