import type { DeviceRequestHeaders } from '../client/deviceHeaders';
import { onlyTo, send, type Target } from '../client/send';
import type { Body, Query } from '../contract/index';

export const getInterfaceSourceList = (query?: Query<'GET interface/source/list'>) =>
  send('GET interface/source/list', { query });

export const getInterfaceIpcList = (query?: Query<'GET interface/ipc/list'>) =>
  send('GET interface/ipc/list', { query });

export const getInterfaceGroup = (query?: Query<'GET interface/group'>) => send('GET interface/group', { query });

export const postInterfaceGroup = (body: Body<'POST interface/group'>, target?: DeviceRequestHeaders) =>
  send('POST interface/group', { body, target });

export const putInterfaceGroup = (body: Body<'PUT interface/group'>, target?: DeviceRequestHeaders) =>
  send('PUT interface/group', { body, target });

export const deleteInterfaceGroup = (body: Body<'DELETE interface/group'>, ...target: Target) =>
  send('DELETE interface/group', { body, ...onlyTo(...target) });

export const putInterfaceMosaicSource = (body: Body<'PUT interface/mosaic-source'>, seq?: number | null) =>
  send('PUT interface/mosaic-source', { body, seq });

export const postInterfaceAudioSource = (body: Body<'POST interface/audio-source'>) =>
  send('POST interface/audio-source', { body });

export const postInterfaceMosaic = (body: Body<'POST interface/mosaic'>) => send('POST interface/mosaic', { body });

export const putInterfaceCutout = (body: Body<'PUT interface/cutout'>, seq?: number | null) =>
  send('PUT interface/cutout', { body, seq });

/** A pick is always numbered, so that its report is known as an answer. */
export const putInterfaceCutoutColor = (body: Body<'PUT interface/cutout/color'>, seq?: number | null) =>
  send('PUT interface/cutout/color', { body, seq: seq || 1 });

export const postInterfaceLiveBkgCreate = (
  body: Body<'POST interface/live-bkg/create'>,
  target?: DeviceRequestHeaders,
) => send('POST interface/live-bkg/create', { body, target });

export const postInterfaceLiveBkgUpdate = (
  body: Body<'POST interface/live-bkg/update'>,
  target?: DeviceRequestHeaders,
) => send('POST interface/live-bkg/update', { body, target });

export const deleteInterfaceLiveBkg = (body: Body<'DELETE interface/live-bkg'>, ...target: Target) =>
  send('DELETE interface/live-bkg', { body, ...onlyTo(...target) });

export const postInterfaceLiveBkgGeneral = (
  body: Body<'POST interface/live-bkg/general'>,
  target?: DeviceRequestHeaders,
) => send('POST interface/live-bkg/general', { body, target });
