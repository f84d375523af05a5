/*
 * Traces a closed rounded rectangle as a three.js Shape, counterclockwise from the bottom edge,
 * each corner a quadratic curve with the sharp corner as its control point. Nothing clamps `r`:
 * above half the shorter side, edges would run backwards.
 */
import { Shape } from 'three';

/** The outline of a rectangle about a point, with its corners rounded. */
export function roundedRect(w: number, h: number, r: number, cx = 0, cy = 0): Shape {
  const [left, right] = [cx - w / 2, cx + w / 2];
  const [bottom, top] = [cy - h / 2, cy + h / 2];
  const shape = new Shape();
  shape.moveTo(left + r, bottom);
  shape.lineTo(right - r, bottom);
  shape.quadraticCurveTo(right, bottom, right, bottom + r);
  shape.lineTo(right, top - r);
  shape.quadraticCurveTo(right, top, right - r, top);
  shape.lineTo(left + r, top);
  shape.quadraticCurveTo(left, top, left, top - r);
  shape.lineTo(left, bottom + r);
  shape.quadraticCurveTo(left, bottom, left + r, bottom);
  return shape;
}
