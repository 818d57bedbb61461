import { type ComponentType, type FunctionComponent, useEffect, useState } from 'react';
import { FallbackLoading } from '../api/loading/FallbackLoading';
import { ViewGuard } from '../foundation/ui/ViewGuard';

export interface ViewOnDemand<Props = object> extends FunctionComponent<Props> {
  /** Has the code ready before the view is drawn. */
  fetchCode(): Promise<void>;
}

/**
 * A view whose code is fetched when it is first drawn, which keeps it out of the console's start. Where that fails, the
 * view throws, for the guard around it to tell; drawn anew, it tries again. `Fallback` stands in its place until then.
 */
export function onDemand<Props extends object = object>(
  load: () => Promise<ComponentType<Props>>,
  Fallback: ComponentType = FallbackLoading,
): ViewOnDemand<Props> {
  let View: ComponentType<Props> | undefined;

  async function fetchCode(): Promise<void> {
    View = await load();
  }

  function OnDemand(props: Props) {
    const [, setHasCode] = useState(false);
    const [failure, setFailure] = useState<Error>();
    useEffect(() => {
      // The code may have come since the view was drawn.
      if (View) setHasCode(true);
      else fetchCode().then(() => setHasCode(true), setFailure);
    }, []);
    if (failure) throw failure;
    return View ? <View {...props} /> : <Fallback />;
  }
  return Object.assign(OnDemand, { fetchCode });
}

/** A dialog whose code is fetched when it is first opened. Draw it only while it is open. */
export function dialogOnDemand<Props extends object = object>(load: () => Promise<ComponentType<Props>>) {
  const Dialog = onDemand(load, () => null);
  return (props: Props) => (
    <ViewGuard>
      <Dialog {...props} />
    </ViewGuard>
  );
}
