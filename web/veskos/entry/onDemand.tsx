import { type ComponentType, type FunctionComponent, useEffect, useState } from 'react';
import { FallbackLoading } from '../api/loading/FallbackLoading';

export interface ViewOnDemand extends FunctionComponent {
  /** Has the code ready before the view is drawn. */
  fetchCode(): Promise<void>;
}

/**
 * A view whose code is fetched when it is first drawn, which keeps it out of the console's start. Where that fails, the
 * view throws, for the guard around it to tell; drawn anew, it tries again. `Fallback` stands in its place until then.
 */
export function onDemand(load: () => Promise<ComponentType>, Fallback: ComponentType = FallbackLoading): ViewOnDemand {
  let View: ComponentType | undefined;

  async function fetchCode(): Promise<void> {
    View = await load();
  }

  function OnDemand() {
    const [, setHasCode] = useState(false);
    const [failure, setFailure] = useState<Error>();
    useEffect(() => {
      // The code may have come since the view was drawn.
      if (View) setHasCode(true);
      else fetchCode().then(() => setHasCode(true), setFailure);
    }, []);
    if (failure) throw failure;
    return View ? <View /> : <Fallback />;
  }
  return Object.assign(OnDemand, { fetchCode });
}
