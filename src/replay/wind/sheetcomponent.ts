/*
 * Joins a side panel, opened by the wind box's button, to the sheet that fills its body. The panel
 * tells the sheet when it opens and closes, and the page's show passes the time on.
 */
import { t } from '#texts/lang';
import { Panel } from '../chrome/panel';
import type { Component } from '../component';
import type { ReplayPage } from '../page';
import { WindSheet, type WindSheetEditing } from './windsheet';

/** Where the wind on show comes from, and an editor's own. */
export function makeWindSheet(page: ReplayPage): Component {
  const { api, weather, clock, meta } = page;
  const panel = new Panel({
    id: 'windsheet',
    title: () => t('Wind'),
    button: page.windBox.windButton,
    side: 'right',
    // The sheet is made further down, from the panel's body, so this must not run while the panel
    // is being built.
    onOpen: () => sheet.setOpen(true),
    onClose: () => sheet.setOpen(false),
  });
  const sheet = new WindSheet({
    body: panel.body,
    api,
    weather,
    units: () => page.units,
    clock,
    session: meta,
    edit: editingOf(page),
  });
  const renderForm = () => sheet.renderForm();
  return {
    relang() {
      panel.relang();
      sheet.relang();
    },
    unitsChanged: () => sheet.relang(),
    rightsChanged: renderForm,
    show: ({ now }) => sheet.tick(now),
  };
}

function editingOf({ editing, signIn }: ReplayPage): WindSheetEditing | null {
  if (!editing) return null;
  const { wind } = editing;
  return {
    save: (body) => wind.save(body),
    undo: () => wind.undo(),
    canUndo: () => wind.canUndo(),
    // Asked anew at each call, since rights can change while the page is open.
    can: () => editing.rights && signIn.token() !== '',
  };
}
