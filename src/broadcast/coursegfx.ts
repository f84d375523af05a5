import { Group, type PerspectiveCamera } from 'three';
import type { View } from '#world/scene/scene';
import { WindArrow } from './coursegfx/arrow';
import { Beacon } from './coursegfx/beacon';
import { CourseLines } from './coursegfx/lines';
import type { ClearPicture } from './tvs';
import type { CoursePicture } from './types';

/** The race course for television: lines, laylines, ladder and rings on the water, and a tall beacon at each mark. */
export class CourseGfx {
  private readonly group = new Group();
  private readonly lines: CourseLines;
  private readonly arrow: WindArrow;
  private readonly beacons = new Map<string, Beacon>();
  private picture: CoursePicture | null = null;

  constructor(private readonly view: View) {
    this.group.name = 'tv-course';
    this.lines = new CourseLines(view);
    this.arrow = new WindArrow(view);
    this.group.add(this.lines, this.arrow);
    view.scene.add(this.group);
  }

  /** What is drawn from the next update on. */
  set(picture: CoursePicture): void {
    this.picture = picture;
  }

  /** Once the camera stands; the picture's size is in CSS px, and so is what is free of panels. */
  update(
    camera: PerspectiveCamera,
    width: number,
    height: number,
    free: ClearPicture | null | undefined,
  ): void {
    const { picture, view } = this;
    if (!picture) return;
    this.lines.draw(picture, camera, width, height);
    this.arrow.place(picture.wind, camera, width, height, free);
    for (const { id, p } of picture.marks) {
      let beacon = this.beacons.get(id);
      if (!beacon) {
        beacon = new Beacon();
        this.beacons.set(id, beacon);
        this.group.add(beacon);
      }
      beacon.place(p, view.swellAt(p[0], p[1]), camera, height);
    }
    if (this.beacons.size > picture.marks.length) this.dropBeacons(picture);
  }

  setVisible(on: boolean): void {
    this.group.visible = on;
  }

  dispose(): void {
    this.group.removeFromParent();
    this.lines.dispose();
    this.arrow.dispose();
    for (const beacon of this.beacons.values()) beacon.dispose();
    this.beacons.clear();
  }

  private dropBeacons({ marks }: CoursePicture): void {
    for (const [id, beacon] of this.beacons) {
      if (marks.some((mark) => mark.id === id)) continue;
      this.beacons.delete(id);
      beacon.removeFromParent();
      beacon.dispose();
    }
  }
}
