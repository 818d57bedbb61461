import { useLayoutEffect, useRef, useState } from 'react';
import { isEqual } from '../../../common/isEqual';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { chooseTitleLayout, listTitleParts, type TitleClassNames, type TitleLayout } from './titleLayout';
import './groupTitleText.css';

export interface GroupTitleTextProps extends TitleClassNames {
  /** The names from the outermost group down to the group itself. */
  titles: readonly string[];
  className?: string;
  /** Whether the middle is left out when there is too little room. */
  middleEllipsis?: boolean;
}

const FULL: TitleLayout = { mode: 'full' };

export const renderTitleLayout = (titles: readonly string[], layout: TitleLayout, classes: TitleClassNames) =>
  listTitleParts(titles, layout, classes).map(({ text, className }, at) => (
    <span key={at} className={className}>
      {text}
    </span>
  ));

/** Writes a layout as `renderTitleLayout` draws it, so that it can be measured. */
export function buildTitleMeasure(
  line: HTMLElement,
  titles: readonly string[],
  layout: TitleLayout,
  classes: TitleClassNames,
): void {
  line.replaceChildren(
    ...listTitleParts(titles, layout, classes).map(({ text, className = '' }) =>
      Object.assign(document.createElement('span'), { textContent: text, className }),
    ),
  );
}

/** The name of a group after those of the groups around it. */
export function GroupTitleText(props: GroupTitleTextProps) {
  const { titles, className, middleEllipsis = false, sepClassName, crumbClassName, mutedCrumbClassName } = props;
  const outer = useRef<HTMLSpanElement>(null);
  const measuring = useRef<HTMLSpanElement>(null);
  const [chosen, setLayout] = useState(FULL);
  // The names are compared as a text, since callers may make a new list each time.
  const titleKey = JSON.stringify(titles);

  useLayoutEffect(() => {
    const { current: box } = outer;
    const { current: area } = measuring;
    if (!middleEllipsis || !box || !area) return undefined;
    const names: string[] = JSON.parse(titleKey);
    const classes = { sepClassName, crumbClassName, mutedCrumbClassName };
    const line = document.createElement('span');
    line.style.cssText = 'display: inline-block; white-space: nowrap';
    area.append(line);
    const choose = () => {
      const next = chooseTitleLayout(names, box.clientWidth, (layout) => {
        buildTitleMeasure(line, names, layout, classes);
        return area.scrollWidth;
      });
      setLayout((old) => (isEqual(old, next) ? old : next));
    };
    choose();
    if (typeof ResizeObserver === 'undefined') {
      line.remove();
      return undefined;
    }
    const observer = new ResizeObserver(choose);
    observer.observe(box);
    return () => {
      observer.disconnect();
      line.remove();
    };
  }, [titleKey, middleEllipsis, sepClassName, crumbClassName, mutedCrumbClassName]);

  return (
    <span ref={outer} className={joinClasses('console-group-title-text', className)}>
      <span ref={measuring} className="console-group-title-text__measure" aria-hidden="true" />
      <span className="console-group-title-text__content">
        {renderTitleLayout(titles, middleEllipsis ? chosen : FULL, props)}
      </span>
    </span>
  );
}
