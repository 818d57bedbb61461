import { use } from 'react';
import { useFold } from '../../../kit/form/useFold';
import { SearchContext } from '../../foundation/ui/SearchedText';

/**
 * Whether a list of sources is open, with the function that folds or opens it. A search looks into every list, and leaves
 * folded what the operator has folded.
 */
export function useSourceFold(list: string): [isOpen: boolean, toggle: () => void] {
  const [isFolded, fold] = useFold(list);
  const isSearched = use(SearchContext) !== '';
  return [isSearched || !isFolded, () => isSearched || fold(!isFolded)];
}
