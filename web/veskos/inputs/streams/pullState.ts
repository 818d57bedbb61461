import { useEffect } from 'react';
import { isEqual } from '../../../common/isEqual';
import { isSuccess } from '../../api/client/serviceReply';
import { fetchInterfaceStream } from '../../api/endpoints/interfaceStreams';
import { deviceManager } from '../../device/core/DeviceManager';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { PullStreamState } from '../../foundation/enums/interface';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';

const PULL_CHECK_MS = 1000;

type Input = Pick<DeviceInterface, 'sn' | 'interfaceId' | 'state'>;

/** Asks the device whether the stream of an input arrives. All panels of the device share the answer. */
export async function readPullState({ sn, interfaceId, state: signal }: Input): Promise<void> {
  const reply = await fetchInterfaceStream({ interfaceId }, { sn });
  if (!isSuccess(reply)) return;
  const status = { interfaceId, state: reply.data.state, signal };
  deviceManager.changeDeviceSection(sn, DeviceStoreKey.interfaceStreamStatusList, (old = []) => {
    if (old.some((one) => isEqual(one, status))) return old;
    return [...old.filter((one) => one.interfaceId !== interfaceId), status];
  });
}

/**
 * Whether the stream of an input arrives. No report says so, but a change of its signal tells when to ask. Without an
 * answer, as while the state may still change, the device is asked again.
 */
export function usePullState({ sn, interfaceId, state: signal }: Input): PullStreamState | undefined {
  const known = useDeviceValue(sn, DeviceStoreKey.interfaceStreamStatusList, (list) =>
    list?.find((one) => one.interfaceId === interfaceId),
  );
  const isCurrent = known?.signal === signal;
  const isPulling = known?.state === PullStreamState.pulling;
  useEffect(() => {
    if (!isCurrent) void readPullState({ sn, interfaceId, state: signal });
  }, [isCurrent, sn, interfaceId, signal]);
  const isOpen = isPulling || !isCurrent;
  useEffect(() => {
    if (!isOpen) return undefined;
    let isAsking = false;
    const timer = setInterval(async () => {
      // One question at a time: to a silent device they would take up the few connections of the page.
      if (isAsking) return;
      isAsking = true;
      await readPullState({ sn, interfaceId, state: signal });
      isAsking = false;
    }, PULL_CHECK_MS);
    return () => clearInterval(timer);
  }, [isOpen, sn, interfaceId, signal]);
  return known?.state;
}
