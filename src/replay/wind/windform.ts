import type { Units } from '#base/units';
import type { WindReading } from '#session/types';
import { type ManualValues, type ManualWindForm, mpsToText } from '#session/weather/manual';
import { t } from '#texts/lang';

/** What the form's buttons do; the first is the Enter key's, too. */
export type WindAct = 'save' | 'clear' | 'undo';

interface Field {
  id: string;
  /** As `buildBody` takes it. */
  name: keyof ManualWindForm;
  label: string;
  value: string;
  hint: string;
}

/** The fields with the values in force, and what can be done with them. */
export function windForm(
  { wind, current }: ManualValues,
  station: Pick<WindReading, 'twd' | 'mps'> | null,
  canUndo: boolean,
  units: Units,
): string {
  const unit = units.speedUnit;
  const degrees = '0–359';
  const fields: Field[] = [
    {
      id: 'wd-wdir',
      name: 'windDir',
      label: t('Wind from (°)'),
      value: wholeDegrees(wind?.twd ?? station?.twd),
      hint: degrees,
    },
    {
      id: 'wd-wspd',
      name: 'windSpeed',
      label: t('Wind speed ({unit})', { unit }),
      value: mpsToText(wind?.mps ?? station?.mps, units.kind),
      hint: unit,
    },
    {
      id: 'wd-cdir',
      name: 'curDir',
      label: t('Current toward (°)'),
      value: wholeDegrees(current?.dir),
      hint: degrees,
    },
    {
      id: 'wd-cspd',
      name: 'curSpeed',
      label: t('Current speed ({unit})', { unit }),
      value: mpsToText(current?.mps, units.kind),
      hint: unit,
    },
  ];
  return [
    `<h3>${t('Set the wind and current by hand')}</h3>`,
    `<p>${t('From the moment shown on the clock. A value set here replaces the station wind from then on.')}</p>`,
    `<div class="wd-fields">${fields.map(fieldHtml).join('')}</div>`,
    '<div class="wd-acts">',
    button('save', t('Save'), true),
    button('clear', t('Remove my values'), !!wind || !!current),
    button('undo', t('Undo last change'), canUndo),
    '</div>',
  ].join('');
}

/** A text field: a number field would keep a comma, or what is no number, to itself. */
function fieldHtml({ id, name, label, value, hint }: Field): string {
  return `<label for="${id}">${label}</label><input id="${id}" name="${name}" value="${value}"
    inputmode="decimal" autocomplete="off" placeholder="${hint}">`;
}

function button(act: WindAct, label: string, isOn: boolean): string {
  return `<button data-wd="${act}" ${isOn ? '' : 'disabled'}>${label}</button>`;
}

function wholeDegrees(degrees: number | null | undefined): string {
  return Number.isFinite(degrees) ? String(Math.round(degrees!) % 360) : '';
}
