import { type Camera, Color, Group, type Object3D } from 'three';
import { fmtDuration } from '#base/units';
import { PictureLabels } from '#views/extras/labels';
import type { Fleet } from '#world/fleet/boats';
import type { View } from '#world/scene/scene';
import type { PlayableClip } from '../types';
import { type ActiveCamera, CAMERA_COLOURS } from './active';
import { CameraGlyph } from './glyph';
import { Wedges } from './wedges';
import './label.css';

const MINE = new Color(CAMERA_COLOURS.mine);
const OTHER = new Color(CAMERA_COLOURS.other);

/** A label that finds its place taken moves up, at most so many lines. A line's height is a share of the distance. */
const LINES = 4;
const LINE = 0.02;

/** The cameras in the 3D picture, and what they see. */
export class CamerasInPicture {
  private readonly group = new Group();
  private readonly wedges: Wedges;
  private readonly glyphs: CameraGlyph[] = [];
  private readonly labels: PictureLabels;

  constructor(
    view: Pick<View, 'scene' | 'uniforms'>,
    fleet: Pick<Fleet, '_obs' | 'hits'>,
    layer: HTMLElement,
  ) {
    this.wedges = new Wedges(view.uniforms);
    this.labels = new PictureLabels(layer, fleet);
    this.group.name = 'videos';
    this.group.add(this.wedges);
    view.scene.add(this.group);
  }

  place(cameras: readonly ActiveCamera[], eye: Camera): void {
    const { wedges, glyphs, group } = this;
    group.visible = cameras.length > 0;
    wedges.begin();
    for (let i = 0; i < cameras.length; i++) {
      const camera = cameras[i]!;
      const color = camera.isMine ? MINE : OTHER;
      wedges.paint(camera, color);
      glyphs[i] ??= this.makeGlyph();
      glyphs[i]!.place(camera, color, eye);
    }
    for (let i = cameras.length; i < glyphs.length; i++) glyphs[i]!.hide();
  }

  hide(): void {
    this.group.visible = false;
  }

  /** To be called after `place`, when the boats' names have their places. */
  label(cameras: readonly ActiveCamera[], eye: Camera, width: number, height: number): void {
    const { labels, glyphs } = this;
    labels.begin(eye, width, height);
    for (let i = 0; i < cameras.length; i++) {
      const { clip, second, opacity, x, z } = cameras[i]!;
      const { group, labelHeight, distance } = glyphs[i]!;
      if (!group.visible) continue;
      const text = `${fmtDuration(second)} / ${fmtDuration(clip.dur_s)}`;
      const kind = opacity < 1 ? 'vid soon' : 'vid';
      // The name of the boat that carries the camera stands right there.
      for (let line = 0; line < LINES; line++) {
        if (labels.place(text, kind, x, labelHeight + line * LINE * distance, z)) break;
      }
    }
    labels.end();
  }

  targets(): Object3D[] {
    return this.glyphs.filter(({ group }) => this.group.visible && group.visible).map(({ target }) => target);
  }

  clipOf(object: Object3D): PlayableClip | null {
    return this.glyphs.find(({ target }) => target === object)?.clip ?? null;
  }

  private makeGlyph(): CameraGlyph {
    const glyph = new CameraGlyph();
    this.group.add(glyph.group);
    return glyph;
  }
}
