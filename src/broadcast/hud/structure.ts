/** The overlay's elements. Their ids and classes are what TV pages write their styles for. */
export const STRUCTURE = `
<div id="bc-strip" class="bcp">
  <div class="bc-l"><div id="bc-ev"></div><div id="bc-sub"></div></div>
  <div class="bc-m"><div id="bc-state"></div><div id="bc-clock" class="tn"></div></div>
  <div class="bc-r"><div id="bc-wind"></div><div id="bc-time" class="tn"></div></div>
</div>
<div id="bc-lb" class="bcp">
  <div class="bc-h"><span id="bc-lbh"></span><span id="bc-lbp"></span></div>
  <div id="bc-rows"></div>
</div>
<div id="bc-side">
  <div id="bc-start" class="bcp" hidden></div>
  <div id="bc-mark" class="bcp" hidden></div>
  <div id="bc-train" class="bcp" hidden></div>
</div>
<div id="bc-banner" class="bcp"><div id="bc-bk"></div><div id="bc-bt"></div></div>
<div id="bc-res" class="bcp" hidden></div>
<div id="bc-tags"></div>
<div id="bc-shot"></div>
`;

/**
 * The ids written in STRUCTURE, spelled out once more because the compiler can't read them out of
 * the markup: an element added or renamed there needs the same change here. The prefix goes before
 * each member, so 'lb' stands for `bc-lb`. Classes such as `bc-l` or `bc-h` are no ids and don't
 * belong here.
 */
export type PanelId = `bc-${
  | 'strip'
  | 'ev'
  | 'sub'
  | 'state'
  | 'clock'
  | 'wind'
  | 'time'
  | 'lb'
  | 'lbh'
  | 'lbp'
  | 'rows'
  | 'side'
  | 'start'
  | 'mark'
  | 'train'
  | 'banner'
  | 'bk'
  | 'bt'
  | 'res'
  | 'tags'
  | 'shot'}`;
