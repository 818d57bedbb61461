/*
 * Checks that the drawn sizes of screens outlast the closing and reopening of a project, and that
 * unreadable stored data give an empty map.
 */
import { expect, test, vi } from 'vitest';
import { startLiveScreens } from '../../../../tests/support/liveScreens';
import { closeProject, openProject } from '../../device/project/projectActions';
import { pageStorage } from '../../foundation/storage/pageStorage';
import { getCurrentProjectId } from '../../foundation/stores/readDeviceSections';
import { loadScreenSizeMap, resetScreenView, saveScreenSizeMap, screenSizeMapAtom } from './screenSizeMap';

vi.mock('../../foundation/logging/logger');

test('the sizes of a project are not saved over before its screens are there, and bad data give none', async () => {
  await startLiveScreens();
  const projectId = getCurrentProjectId() ?? '';
  const sizes = new Map([['wall', { width: 3 }]]);
  screenSizeMapAtom.set(sizes);
  saveScreenSizeMap();

  closeProject();
  openProject(projectId);
  resetScreenView();
  // No screens are listed yet, so there is no storage key and the empty map is not written. The
  // load below gives an empty map until they arrive, hence the poll.
  saveScreenSizeMap();
  await expect.poll(loadScreenSizeMap).toEqual(sizes);

  pageStorage.setItem(`DeviceScreenRatio_${projectId}`, '{broken');
  expect(loadScreenSizeMap().size).toBe(0);
});
