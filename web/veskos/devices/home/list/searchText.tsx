import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';

const SearchTextContext = createContext({ searchVal: '', setSearchVal(_text: string) {} });

/** Shares one search text with the views below it. */
export function SearchTextProvider({ children }: { children: ReactNode }) {
  const [searchVal, setSearchVal] = useState('');
  const value = useMemo(() => ({ searchVal, setSearchVal }), [searchVal]);
  return <SearchTextContext value={value}>{children}</SearchTextContext>;
}

export const useSearchText = () => useContext(SearchTextContext);
