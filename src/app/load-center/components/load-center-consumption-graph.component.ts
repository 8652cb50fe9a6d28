/*
 * Draws a Chart.js bar chart on a canvas and keeps a visually hidden table of the same points
 * beside it. After a render an effect builds the chart from the inputs and the computed style.
 * When a signal it read changes, the old chart is destroyed and a new one built, so there is no
 * chart state to keep in step. Table, axis and tooltip all format their numbers through one
 * method.
 */
import { afterRenderEffect, ChangeDetectionStrategy, Component, ElementRef, input, viewChild } from '@angular/core';
import {
  BarController,
  BarElement,
  CategoryScale,
  Chart,
  ChartConfiguration,
  Legend,
  LinearScale,
  Tooltip,
} from 'chart.js';
import { EnergyGraphValueType, energyValueText, toEnergyGraphPoints } from '../models/energy-graph';

// Chart.js draws only with parts that are registered, and this has to happen before the first
// chart is built. Another chart type, scale or plugin must be added here too.
Chart.register(BarController, BarElement, CategoryScale, Legend, LinearScale, Tooltip);

/** Consumption over time as standing bars. Screen readers get the same figures as a table. */
@Component({
  selector: 'app-load-center-consumption-graph',
  template: `
    <canvas #canvas aria-hidden="true"></canvas>
    <div class="spoken">
      <table>
        <caption>
          {{
            title()
          }}
        </caption>
        @for (point of dataPoints(); track $index) {
          <tr>
            <th scope="row">{{ point.label }}</th>
            <td>{{ textOf(point.value) }} {{ valueAxisLabel() }}</td>
          </tr>
        }
      </table>
    </div>
  `,
  styles: `
    :host {
      position: relative;
      display: block;
    }
    canvas {
      position: absolute;
    }
    .spoken {
      position: absolute;
      width: 1px;
      height: 1px;
      overflow: hidden;
      clip-path: inset(50%);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LoadCenterConsumptionGraphComponent {
  /** The legend under the bars. */
  readonly title = input('');
  /**
   * Also follows each value in the table and the tooltip as its unit. When empty, the axis has no
   * title.
   */
  readonly valueAxisLabel = input('');
  readonly valueType = input(EnergyGraphValueType.RAW);
  /** Oldest first. */
  readonly dataPoints = input([], { transform: toEnergyGraphPoints });

  private readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');

  constructor() {
    // Runs after rendering, when the canvas exists and its style can be read. The signals read in
    // here, also those inside settings, decide when it runs again.
    afterRenderEffect((onCleanup) => {
      const canvas = this.canvas().nativeElement;
      const chart = new Chart(canvas, this.settings(getComputedStyle(canvas)));
      // Chart.js refuses a canvas that another chart still holds, so the old one must go before
      // each rebuild, and also when the component is destroyed.
      onCleanup(() => chart.destroy());
    });
  }

  /**
   * Takes the wide type because Chart.js passes ticks as number or string and a parsed value may
   * be null; null becomes 0.
   */
  protected textOf(value: number | string | null): string {
    return energyValueText(Number(value), this.valueType());
  }

  /** A canvas knows no style sheets, so it is told the tokens' values. */
  private settings(style: CSSStyleDeclaration): ChartConfiguration<'bar'> {
    // Spread into both axes and the legend so that they share colour and font.
    const text = {
      color: style.getPropertyValue('--app-text'),
      font: { family: style.getPropertyValue('--app-font-regular') },
    };
    const grid = { display: false };
    const border = { color: style.getPropertyValue('--app-line') };
    const axisLabel = this.valueAxisLabel();
    // The chart fills its host instead of keeping a ratio. Animation is off, as every change
    // builds a new chart that would otherwise grow from nothing. The legend's empty click handler
    // replaces the default one, which would hide the only dataset.
    return {
      type: 'bar',
      data: {
        labels: this.dataPoints().map(({ label }) => label),
        datasets: [
          {
            label: this.title(),
            data: this.dataPoints().map(({ value }) => value),
            backgroundColor: style.getPropertyValue('--app-color-orange-base'),
            maxBarThickness: 16,
          },
        ],
      },
      options: {
        animation: false,
        maintainAspectRatio: false,
        interaction: { mode: 'index', intersect: false },
        scales: {
          x: { grid, border, ticks: { ...text, maxRotation: 90, autoSkipPadding: 0 } },
          y: {
            grid,
            border,
            ticks: { ...text, maxTicksLimit: 6, callback: (value) => this.textOf(value) },
            title: { ...text, display: !!axisLabel, text: axisLabel },
          },
        },
        plugins: {
          legend: { display: !!this.title(), position: 'bottom', labels: { ...text, boxWidth: 12 }, onClick: () => {} },
          tooltip: {
            displayColors: false,
            callbacks: { label: ({ parsed }) => `${this.textOf(parsed.y)} ${axisLabel}` },
          },
        },
      },
    };
  }
}
