import { useLiveState } from '../../../kit/controls/useLiveState';

/** A state whose newest value can be read before the next rendering. */
export function useLatestState<State>(initial: State) {
  const [value, { set, get }] = useLiveState(initial);
  return [value, set, get] as const;
}
