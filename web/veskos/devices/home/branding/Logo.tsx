import { useState } from 'react';
import { isRecord } from '../../../../common/isRecord';
import { PAGE_BASE_PATH } from '../../../foundation/config/pageKeys';
import { cfg } from '../../../foundation/config/runtimeConfig';
import { reloadOnResourceError } from './reloadOnResourceError';
import { useCustomJson } from './useCustomJson';

/** Finds the logo that a reseller has named. It has to lie beside the page, and other addresses are not asked. */
export function findCustomLogo(customJson: unknown, page = window.location.href): string | undefined {
  if (!isRecord(customJson) || typeof customJson.logo !== 'string' || !customJson.logo) return undefined;
  const base = new URL(PAGE_BASE_PATH, page);
  if (!URL.canParse(customJson.logo, base.href)) return undefined;
  const address = new URL(customJson.logo, base);
  return address.origin === base.origin ? address.href : undefined;
}

/** The logo of the console, or the one that a reseller has put in its place. */
export function Logo({ standard }: { standard: string }) {
  const own = findCustomLogo(useCustomJson());
  const [failed, setFailed] = useState<string>();

  function onError(): void {
    if (!own || own === failed) return;
    setFailed(own);
    reloadOnResourceError({ url: own });
  }
  return (
    <img
      src={own && own !== failed ? own : standard}
      alt={cfg.softwareName}
      title={`${cfg.softwareName} ${cfg.version}`}
      width={24}
      height={24}
      onError={onError}
    />
  );
}
